/*
 * Checks how declared sections become a tree, and how that tree is then listed, searched and
 * entered. Most tests share one small tree with a hidden child, a hidden section that carries a
 * heading, an alias, and a category without a view. The last table checks which tab an address
 * names.
 */
import { expect, test } from 'vitest';
import { linkedTab } from '../links/deep-link.ts';
import type { Section } from '../page-declaration.ts';
import {
  buildSectionTree,
  findSection,
  firstShowable,
  flattenSections,
  groupSections,
  sectionSearchText,
} from './section-tree.ts';

const view = () => Promise.resolve({ View: () => null });
const section = (id: string, rest: Partial<Section> = {}): Section => ({ id, label: () => id.toUpperCase(), ...rest });
/**
 * Has a view, so that only `visible` can be the reason why it is missing.
 */
const hidden = { view, visible: () => false };

const tree = buildSectionTree([
  section('setup', { children: [section('roles', hidden)] }),
  section('quotes', { ...hidden, group: () => 'Sales' }),
  section('buying', { children: [section('bills', { view, aliases: ['purchases'] })] }),
  section('reports', {
    view,
    group: () => 'Books',
    children: [section('rcat:tax', { children: [section('rpt:vat')] })],
  }),
]);

test('a hidden section goes, with a parent left empty, but its heading stays', () => {
  // `setup` has no view and loses its only child, so it goes too. `quotes` is hidden, yet its
  // heading `Sales` passes to `buying`, the next section left.
  expect(groupSections(tree).map(([heading, nodes]) => [heading, nodes.map(({ id }) => id)])).toEqual([
    ['Sales', ['buying']],
    ['Books', ['reports']],
  ]);
});

test('a leaf borrows the view of its nearest parent that has one; a category only opens a list', () => {
  const owners = flattenSections(tree).map((node) => node.view && node.viewOwner);
  // In order: `buying`, `bills`, `reports`, `rcat:tax`, `rpt:vat`. The last one passes over its
  // category, which has no view, and borrows from `reports`.
  expect(owners).toEqual([undefined, 'bills', 'reports', undefined, 'reports']);
  expect(firstShowable(tree)?.id).toBe('bills');
  // `opensFirst` lets a parent with a view of its own give way to its first child, which here
  // borrows that same view.
  const settings = section('settings', { view, opensFirst: true, children: [section('settings:firm')] });
  expect(firstShowable(buildSectionTree([settings]))).toMatchObject({ id: 'settings:firm', viewOwner: 'settings' });
});

test('a section is found by alias, and by the words of its path and id', () => {
  expect(findSection(tree, 'purchases')?.id).toBe('bills');
  expect(flattenSections(tree).map(sectionSearchText).at(-1)).toBe('rpt:vat books reports rcat:tax rpt vat');
});

// The query comes before the hash, and a hash ends at `?` or `&`. `%E0` is no complete character,
// so it is kept as written instead of throwing.
test.each([
  ['?tab=rpt%3Avat', '#other', 'rpt:vat'],
  ['', '#/employees?x=1', 'employees'],
  ['?x=1', '#credits&y', 'credits'],
  ['', '#%E0', '%E0'],
])('the address %s%s names the tab %s', (search, hash, tab) => {
  expect(linkedTab({ search, hash })).toBe(tab);
});
