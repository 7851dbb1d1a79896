/** Routes answer a list either bare or under a name. */
export type ListReply<Row> = Row[] | Partial<Record<string, Row[]>>;

/** The rows of a reply, under the first of `names` that it has. */
export function rowsOf<Row>(reply: ListReply<Row>, ...names: string[]): Row[] {
  return Array.isArray(reply) ? reply : (names.map((name) => reply[name]).find(Boolean) ?? []);
}
