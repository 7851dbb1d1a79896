/*
 * Pins down the expression language from outside, through evaluate, fillTemplate and runAction.
 * Failures are expected as a fallback value plus a console warning, so the warning is replaced by
 * a spy before each test and restored afterwards.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { FunctionTable, Scope } from './compile.ts';
import { evaluate, fillTemplate, runAction } from './evaluate.ts';
import { DashboardLink, textOf } from './values.ts';

const functions: FunctionTable = new Map<string, (...values: unknown[]) => unknown>([
  ['nothing', () => null],
  ['link', (id) => new DashboardLink('plot', textOf(id), 'Plot A')],
]);
/**
 * The record carries a function and a name with markup, to show that the one cannot be reached and
 * the other stays plain text.
 */
const scope: Scope = { names: { e: { id: 'p1', name: '<b>Juma</b>', sizes: [2, 3], run: () => 1 } }, functions };

beforeEach(() => void vi.spyOn(console, 'warn').mockImplementation(() => undefined));
afterEach(() => void vi.restoreAllMocks());

test.each([
  ['  ', ''],
  ['1 + 2 * 3 - -1', 8],
  ['10 - 4 - 3', 3],
  ['-7 % 4', -3],
  ["1 + '2'", '12'],
  ["'3' * '4'", 12],
  ["'' + e.sizes + e.missing + null + e", '2,3'],
  ['e.sizes * 1', Number.NaN],
  ['0 || 5', 5],
  ['0 ?? 5', 0],
  ['false && e.missing.deeper', false],
  ["1 == '1'", false],
  ['null === e.missing', true],
  ["'10' < '9' && 10 > '9' && !(e.missing >= 0)", true],
  ['false ? 1 : true ? 2 : 3', 2],
  ["e.sizes[1] + e['sizes'].length + e.id[0]", '5p'],
  [String.raw`'it\'s'`, "it's"],
  ['e.constructor ?? e.__proto__ ?? e.sizes.map ?? e.run', undefined],
])('%s gives %s', (source, value) => {
  expect(evaluate(source, scope)).toBe(value);
  // Needed because a failure also gives an empty string, which the blank source could not be told
  // from.
  expect(console.warn).not.toHaveBeenCalled();
});

test.each([
  'nothing().name',
  'e.images.length',
  'window',
  'it',
  'alert(1)',
  'e.name.trim()',
  'e.id = 1',
  '() => 1',
  '1; 2',
  "'open",
  '1 +',
])('%s fails, and gives nothing', (source) => {
  expect(evaluate(source, scope)).toBe('');
  expect(console.warn).toHaveBeenCalledWith('[fm-dash] expr failed:', source, expect.any(String));
});

test('a template gives texts and links, and nothing at all when a part of it fails', () => {
  // The quoted brace must not close its placeholder. With a row value of 2 it is printed, and the
  // null from nothing() becomes empty text.
  const parts = fillTemplate("`${e.name}${nothing()} ${it > 1 ? '}' : ''} ${link(e.id)}", 2, scope);
  expect(textOf(parts.map(textOf).join(''))).toBe('`<b>Juma</b> } Plot A');
  expect(parts).toContainEqual(new DashboardLink('plot', 'p1', 'Plot A'));
  expect(fillTemplate('ok ${it.a.b}', {}, scope)).toEqual([]);
  expect(fillTemplate('ok ${it', {}, scope)).toEqual([]);
});

test('an action runs its calls in order, and only those of the action table', () => {
  const print = vi.fn<(id: unknown) => void>();
  // The third call exists among the scope's functions but not in the action table, so it fails and
  // print(3) is never reached.
  runAction('print(e.id); print(1 + 1); nothing(); print(3)', new Map([['print', print]]), scope);
  expect(print.mock.calls).toEqual([['p1'], [2]]);
});
