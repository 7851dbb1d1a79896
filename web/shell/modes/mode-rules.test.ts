/*
 * Checks which mode pickMode chooses from the tab, the linked mode and the remembered one. A
 * single set of offered modes, built from a made-up page, serves every row of the table.
 */
import { expect, test } from 'vitest';
import type { Section } from '../page-declaration.ts';
import { offerModes, pickMode } from './mode-rules.ts';

const label = () => '';
const sections = (...ids: string[]): Section[] => ids.map((id) => ({ id, label, view: async () => ({ View: label }) }));

/**
 * The quarry mode is dropped by its `visible`, which leaves two. The page's own `settings` section
 * is added to both of their trees.
 */
const offered = offerModes({
  module: 'plant',
  sections: sections('settings'),
  modes: {
    label,
    storageKey: label,
    list: [
      { id: 'factory', label, sections: sections('overview', 'batches') },
      { id: 'coffee', label, sections: sections('overview', 'farmers') },
      { id: 'quarry', label, sections: sections('blasts'), visible: () => false },
    ],
  },
});

// After the case name come tab, linked, remembered and the expected id. For `farmers` only coffee
// has the section, so factory is no candidate although it is both linked and remembered.
test.each([
  ['nothing asked', '', null, null, 'factory'],
  ['the remembered mode', '', null, 'coffee', 'coffee'],
  ['a link over the memory', 'overview', 'factory', 'coffee', 'factory'],
  ['a fragment that names a mode', 'coffee', null, 'factory', 'coffee'],
  ['a section of one mode only', 'farmers', 'factory', 'factory', 'coffee'],
  ['a section of every mode', 'settings', null, 'coffee', 'coffee'],
  ['a mode that the member lacks', 'blasts', 'quarry', 'quarry', 'factory'],
])('the mode for %s', (_case, tab, linked, remembered, expected) => {
  expect(pickMode(offered, { tab, linked, remembered })?.mode.id).toBe(expected);
});
