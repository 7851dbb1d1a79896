const TYPE_NAMES = new Set(['goods', 'product', 'products', 'service', 'services', 'package', 'bidhaa', 'huduma']);

/** A name that only tells the type of an item is no category. */
export function sanitizeItemCategory(text = ''): string {
  const name = text.trim().replaceAll(/\s+/g, ' ');
  return TYPE_NAMES.has(name.toLowerCase()) ? '' : name;
}

export function distinctCategories(names: readonly (string | undefined)[]): string[] {
  return [...new Set([...new Set(names)].map((name) => sanitizeItemCategory(name)))].filter(Boolean).toSorted();
}
