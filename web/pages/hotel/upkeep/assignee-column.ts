import { type Column, textColumn } from '#ui/table/columns.tsx';
import { staff } from '../hotel-data.ts';
import { HOTEL_WORDS } from '../terms.ts';

export function assigneeColumn<Work extends { assignedToUserId: string | null }>(): Column<Work> {
  const names = new Map(staff.data?.map(({ userId, fullName }) => [userId, fullName]));
  return textColumn(
    HOTEL_WORDS.assignedTo(),
    ({ assignedToUserId }) => assignedToUserId && (names.get(assignedToUserId) ?? assignedToUserId),
  );
}
