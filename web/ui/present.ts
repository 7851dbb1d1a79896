/** A list written with conditions in it: `[view, canEdit && edit]`. */
export type OptionalItems<Item> = readonly (Item | false | null | undefined | '' | 0)[];

export function present<Item extends object>(items: OptionalItems<Item>): Item[] {
  return items.filter((item): item is Item => Boolean(item));
}

/** What is shown in place of a missing value. */
export function orDash<Value>(value: Value): Value | '—' {
  return value == null || value === '' || value === false ? '—' : value;
}
