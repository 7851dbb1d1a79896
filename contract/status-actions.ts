import type { Right } from './auth/permissions.ts';

/** One step in a record's life, such as approving it. */
export interface StatusMove<Row extends { status: string }> {
  from: readonly Row['status'][];
  to: Row['status'];
  permission?: Right;
  /** What else must hold of the record. */
  when?: (record: Row) => boolean;
}

/** A record's moves by name: the one table that the server enforces and the page's row actions ask. */
export type StatusMoves<Row extends { status: string }> = Record<string, StatusMove<Row>>;

export function isOpenTo<Row extends { status: string }>(move: StatusMove<Row>, record: Row): boolean {
  return move.from.includes(record.status) && move.when?.(record) !== false;
}
