/*
 * Builds the column that names the person a task or a ticket is assigned to.
 */
import { type Column, textColumn } from '#ui/table/columns.tsx';
import { staffNames } from '../hotel-data.ts';
import { HOTEL_WORDS } from '../terms.ts';

export function assigneeColumn<Work extends { assignedToUserId: string | null }>(): Column<Work> {
  // An id without a known name is shown as it is, and a null id passes through without a lookup.
  return textColumn(
    HOTEL_WORDS.assignedTo(),
    ({ assignedToUserId }) => assignedToUserId && (staffNames.value.get(assignedToUserId) ?? assignedToUserId),
  );
}
