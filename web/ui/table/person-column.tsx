/*
 * Builds a table column that draws a picture beside a name and gives the bare name as its value,
 * which lets a table sort by it.
 */
import { Avatar } from '../display/avatar.tsx';
import { Text } from '../display/text.tsx';
import { orDash } from '../present.ts';
import { Row } from '../screen/layout.tsx';
import type { Column } from './columns.tsx';

/** A person or a company, by picture or initials and by name. */
export function personColumn<Record>(
  header: string,
  nameOf: (row: Record) => string | undefined,
  pictureOf?: (row: Record) => string | null | undefined,
): Column<Record> {
  return {
    header,
    value: nameOf,
    // Without a name, the avatar gets an empty text and the words become a dash.
    cell: (row) => (
      <Row wrap={false}>
        <Avatar name={nameOf(row) ?? ''} src={pictureOf?.(row)} size="small" />
        <Text strong>{orDash(nameOf(row))}</Text>
      </Row>
    ),
  };
}
