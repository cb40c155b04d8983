// Reads a JSON array of statements from standard input and prints the places of those that the grammar refuses.
// Runs from a folder with the packages of package.json.

const path = require('path');
const sql = require(path.join(process.cwd(), 'node_modules', 'antlr4ts-sql'));

function isAccepted(text) {
    let errors = 0;
    const listener = { syntaxError() { ++errors; } };
    const lexer = new sql.TSqlLexer(new sql.CaseChangingStream(sql.CharStreams.fromString(text), true));
    const parser = new sql.TSQLGrammar.TSqlParser(new sql.CommonTokenStream(lexer));
    for (const part of [lexer, parser]) {
        part.removeErrorListeners();
        part.addErrorListener(listener);
    }
    parser.tsql_file();
    return errors === 0;
}

const statements = JSON.parse(require('fs').readFileSync(0, 'utf8'));
process.stdout.write(JSON.stringify(statements.flatMap((text, place) => (isAccepted(text) ? [] : [place]))));
