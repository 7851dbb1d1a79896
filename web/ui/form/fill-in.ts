import type { Field } from './field.ts';

interface FillInOptions<Value> {
  /** What a stored record's form opens with, where that came from an earlier pick. */
  filled?: Value | undefined;
  /** A record's own value also replaces what was typed. */
  overTyped?: boolean;
}

/**
 * Fills a field from the record that is picked beside it. The next pick replaces what this one filled in, so that one
 * person's phone never stays with another; what was typed stays.
 */
export function createFillIn<Value extends string | number | null>({ filled, overTyped }: FillInOptions<Value> = {}) {
  let last = filled;
  return (field: Field<Value>, value: Value): void => {
    const isFree = !field.value || field.value === last;
    if (isFree || (overTyped && value)) field.value = value;
    last = value;
  };
}
