/*
 * Turns the text of a small expression language into closures, without handing any of it to the
 * JavaScript engine as code. The text is cut into tokens, and one function for each grammar level
 * takes its tokens from the front and returns a closure: conditional calls binary, binary calls
 * unary, and so on down to literals and names. Syntax errors are thrown while compiling; unknown
 * names and functions only when the closure runs against a Scope.
 */
import { memberOf, numberOf, OPERATOR_LEVELS, textOf } from './values.ts';

export type FunctionTable = ReadonlyMap<string, (...values: unknown[]) => unknown>;

/** All that an expression can reach. */
export interface Scope {
  names: Record<string, unknown>;
  functions: FunctionTable;
}

export type Compiled = (scope: Scope) => unknown;

export interface Call {
  name: string;
  values: Compiled[];
}

/**
 * It must hold no capturing group: TOKEN reads its own first group, and the template split relies
 * on one group for each placeholder.
 */
export const QUOTED = /'(?:\\.|[^\\'])*'|"(?:\\.|[^\\"])*"/s;
const NAME = /^[\p{L}_$]/u;
/**
 * Longer operators stand before single signs, or "!=" would be read as "!" and a stray "=". The
 * sticky flag stops the matching at the first sign that fits nothing.
 */
const TOKEN = new RegExp(
  String.raw`\s*(\d+(?:\.\d+)?|${QUOTED.source}|[\p{L}_$][\p{L}\d_$]*|[=!]==?|[<>]=?|&&|\|\||\?\?|[-+*/%!?:.,;()[\]])`,
  'gsuy',
);

const WORDS = new Map([
  ['true', true],
  ['false', false],
  ['null', null],
]);

function fail(message: string): never {
  throw new Error(message);
}

function readTokens(source: string) {
  const found = [...source.matchAll(TOKEN)];
  // The matches touch one another, so their joined length is where reading stopped. In "a @ b"
  // that is 1, and "@ b" is reported.
  const rest = source.slice(found.map(([whole]) => whole).join('').length).trim();
  if (rest) fail(`Cannot read "${rest}".`);
  const tokens = found.map(([, token = '']) => token);
  // No token is empty, so an empty string can stand for the end.
  const peek = () => tokens[0] ?? '';
  const next = () => tokens.shift() ?? fail('The expression ends too soon.');
  const skip = (sign: string) => peek() === sign && Boolean(next());
  return {
    peek,
    next,
    skip,
    expect: (sign: string) => skip(sign) || fail(`Expected "${sign}".`),
    name: () => (NAME.test(peek()) ? next() : fail(`Unexpected "${peek()}".`)),
    end: () => peek() === '' || fail(`Unexpected "${peek()}".`),
  };
}

type Tokens = ReturnType<typeof readTokens>;

/** The bracket that opens them has been read. */
function callValues(tokens: Tokens): Compiled[] {
  const values: Compiled[] = [];
  while (!tokens.skip(')')) {
    if (values.length > 0) tokens.expect(',');
    values.push(conditional(tokens));
  }
  return values;
}

/**
 * The call's own name is looked up in the given table, but its values are worked out with the
 * scope's functions. Actions use this to keep a separate table.
 */
export function runCall({ name, values }: Call, table: FunctionTable, scope: Scope): unknown {
  const called = table.get(name) ?? fail(`There is no function "${name}".`);
  return called(...values.map((value) => value(scope)));
}

function named(tokens: Tokens): Compiled {
  const name = tokens.name();
  if (WORDS.has(name)) return () => WORDS.get(name);
  if (!tokens.skip('('))
    return ({ names }) => (Object.hasOwn(names, name) ? names[name] : fail(`There is no name "${name}".`));
  const call = { name, values: callValues(tokens) };
  return (scope) => runCall(call, scope.functions, scope);
}

function primary(tokens: Tokens): Compiled {
  if (tokens.skip('(')) {
    const inner = conditional(tokens);
    tokens.expect(')');
    return inner;
  }
  if (!/^[\d'"]/.test(tokens.peek())) return named(tokens);
  const token = tokens.next();
  // A backslash only gives the sign after it, so \n is the letter n.
  const literal = /^\d/.test(token) ? Number(token) : token.slice(1, -1).replaceAll(/\\(.)/gs, '$1');
  return () => literal;
}

function withMembers(tokens: Tokens, owner: Compiled): Compiled {
  if (tokens.skip('.')) {
    const name = tokens.name();
    return withMembers(tokens, (scope) => memberOf(owner(scope), name));
  }
  if (!tokens.skip('[')) return owner;
  const index = conditional(tokens);
  tokens.expect(']');
  return withMembers(tokens, (scope) => memberOf(owner(scope), textOf(index(scope))));
}

function unary(tokens: Tokens): Compiled {
  // Repeated signs nest through unary, and a sign binds tighter than the binary operators: -7 % 4
  // is -3.
  const sign = ['!', '-'].find(tokens.skip);
  if (!sign) return withMembers(tokens, primary(tokens));
  const operand = unary(tokens);
  return sign === '!' ? (scope) => !operand(scope) : (scope) => -numberOf(operand(scope));
}

function binary(tokens: Tokens, level = 0): Compiled {
  const operators = OPERATOR_LEVELS[level];
  if (!operators) return unary(tokens);
  let whole = binary(tokens, level + 1);
  for (;;) {
    const operator = operators.get(tokens.peek());
    if (!operator) return whole;
    tokens.next();
    // The constant pins the left side of this turn. A closure over the changing variable would end
    // up calling itself. Wrapping to the left makes 10 - 4 - 3 give 3.
    const [left, right] = [whole, binary(tokens, level + 1)];
    whole = (scope) => operator(left(scope), () => right(scope));
  }
}

function conditional(tokens: Tokens): Compiled {
  const condition = binary(tokens);
  if (!tokens.skip('?')) return condition;
  const whenTrue = conditional(tokens);
  tokens.expect(':');
  const whenFalse = conditional(tokens);
  return (scope) => (condition(scope) ? whenTrue : whenFalse)(scope);
}

const compiled = new Map<string, Compiled>();

export function compileExpression(source: string): Compiled {
  const known = compiled.get(source);
  if (known) return known;
  const tokens = readTokens(source);
  const expression = conditional(tokens);
  tokens.end();
  // Stored only after the whole text has been read, so a faulty one throws anew each time. A
  // closure holds no scope and can serve many rows.
  compiled.set(source, expression);
  return expression;
}

/** One or more calls, with semicolons between them. */
export function compileCalls(source: string): Call[] {
  const tokens = readTokens(source);
  const calls: Call[] = [];
  // A closing semicolon is allowed, since the loop ends when nothing follows it.
  do {
    const name = tokens.name();
    tokens.expect('(');
    calls.push({ name, values: callValues(tokens) });
  } while (tokens.skip(';') && tokens.peek());
  tokens.end();
  return calls;
}
