"""For each line "START FROM TO RRULE" of a file, prints the days from FROM to TO on which dateutil lets the rule occur."""

import sys
from datetime import datetime

from dateutil.rrule import rrulestr

DAY = "%Y%m%d"

with open(sys.argv[1], encoding="ascii") as questions:
    for question in questions:
        *days, rule = question.split()
        start, first, last = (datetime.strptime(day, DAY) for day in days)
        print("".join(day.strftime(DAY) + " " for day in rrulestr(rule, dtstart=start).between(first, last, inc=True)))
