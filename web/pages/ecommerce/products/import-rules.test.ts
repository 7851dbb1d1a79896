/*
 * Checks that the category choices cover every item exactly once and that a category is found by
 * name or slug.
 */
import { expect, test } from 'vitest';
import { categoryChoices, findCategoryId, isInCategory } from './import-rules.ts';

const categories = [{ category_id: 'c1', name: 'apple', slug: 'fruit' }];

test('every item can be reached through one category choice', () => {
  const items = [{ category: 'Zebra' }, { category: 'Banana' }, { category: 'APPLE ' }, { category: ' ' }];
  const choices = categoryChoices(categories, items);
  // The default sort puts capitals before small letters, so Zebra precedes apple. "APPLE " adds no
  // choice, as the store's spelling was entered first.
  expect(choices).toEqual(['Goods', 'Banana', 'Zebra', 'apple']);
  expect(choices.map((choice) => items.filter((item) => isInCategory(item, choice)).length)).toEqual([1, 1, 1, 1]);
  // The item's own "goods" already serves the item without a category.
  expect(categoryChoices([], [{}, { category: 'goods' }])).toEqual(['goods']);
});

test('a category is matched by its name or its slug', () => {
  expect(['Apple ', 'FRUIT', ''].map((text) => findCategoryId(text, categories))).toEqual(['c1', 'c1', undefined]);
});
