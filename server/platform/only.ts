/** A reply names its fields, so that one which a record gains later does not reach the reader by itself. */
export function only<Row extends object, Field extends keyof Row>(row: Row, ...fields: Field[]): Pick<Row, Field>;
export function only(row: Record<string, unknown>, ...fields: string[]): object {
  return Object.fromEntries(fields.filter((field) => field in row).map((field) => [field, row[field]]));
}
