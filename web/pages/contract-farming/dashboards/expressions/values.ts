/** A way to another dashboard. It is a value of its own kind, so that no record's text can pass for one. */
export class DashboardLink {
  readonly kind: string;
  readonly id: string;
  readonly label: string;

  constructor(kind: string, id: string, label: string) {
    this.kind = kind;
    this.id = id;
    this.label = label;
  }
}

export function numberOf(value: unknown): number {
  return value === null || ['number', 'string', 'boolean'].includes(typeof value) ? Number(value) : Number.NaN;
}

export function textOf(value: unknown): string {
  if (typeof value === 'string') return value;
  if (typeof value === 'number' || typeof value === 'boolean') return String(value);
  if (value instanceof DashboardLink) return value.label;
  return Array.isArray(value) ? value.map(textOf).join(',') : '';
}

export const listOf = (value: unknown): unknown[] => (Array.isArray(value) ? value : []);

/** Only a value's own data can be read: no prototype, and no function. */
export function memberOf(value: unknown, name: string): unknown {
  if (value === null || value === undefined) throw new Error(`Cannot read "${name}" of nothing.`);
  const member: unknown = Object.getOwnPropertyDescriptor(value, name)?.value;
  return typeof member === 'function' ? undefined : member;
}

/** Below, at or above zero; not a number where the two have no order. */
function order(left: unknown, right: unknown): number {
  const areTexts = typeof left === 'string' && typeof right === 'string';
  const [one, other] = areTexts ? [left, right] : [numberOf(left), numberOf(right)];
  if (one === other) return 0;
  if (one < other) return -1;
  return one > other ? 1 : Number.NaN;
}

const areEqual = (left: unknown, right: unknown) => (left ?? null) === (right ?? null);

/** The right side is worked out only when it is asked for. */
type Operator = (left: unknown, right: () => unknown) => unknown;

function add(left: unknown, right: unknown): unknown {
  return typeof left === 'string' || typeof right === 'string'
    ? textOf(left) + textOf(right)
    : numberOf(left) + numberOf(right);
}

const LEVELS: Record<string, Operator>[] = [
  { '||': (left, right) => left || right(), '??': (left, right) => left ?? right() },
  { '&&': (left, right) => left && right() },
  {
    '===': (left, right) => areEqual(left, right()),
    '==': (left, right) => areEqual(left, right()),
    '!==': (left, right) => !areEqual(left, right()),
    '!=': (left, right) => !areEqual(left, right()),
  },
  {
    '<': (left, right) => order(left, right()) < 0,
    '<=': (left, right) => order(left, right()) <= 0,
    '>': (left, right) => order(left, right()) > 0,
    '>=': (left, right) => order(left, right()) >= 0,
  },
  { '+': (left, right) => add(left, right()), '-': (left, right) => numberOf(left) - numberOf(right()) },
  {
    '*': (left, right) => numberOf(left) * numberOf(right()),
    '/': (left, right) => numberOf(left) / numberOf(right()),
    '%': (left, right) => numberOf(left) % numberOf(right()),
  },
];

/** From the loosest binding to the tightest. */
export const OPERATOR_LEVELS = LEVELS.map((level) => new Map(Object.entries(level)));
