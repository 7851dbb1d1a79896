/*
 * Lists the shifts with their times, cash amounts, notes and state. The rows come from the shifts
 * request, while the current shift is kept fresh alongside it. A row's state is worked out from
 * its closing time, not read from a status value.
 */
import type { Shift } from '#contract/hotel/hotel-requests.ts';
import { lang } from '#core/language.ts';
import { useFresh } from '#core/requests/resource.ts';
import { WORDS } from '#ui/common-words.ts';
import { Screen } from '#ui/screen/screen.tsx';
import { amountColumn, badgeColumn, codeColumn, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { tabLabel } from '../frame/sections.ts';
import { currentShift, hotelData } from '../hotel-data.ts';
import { folioStatuses } from '../terms.ts';

export function View() {
  useFresh(currentShift, 5000);
  // The first eight characters of the id are enough to show, but the full id is the row key, as
  // shortened ones could coincide. A shift with no closedAt gets the open badge, and one with any
  // closing time the closed badge, in the wording shared with folios.
  return (
    <Screen id="tab-shifts" title={tabLabel('shifts')}>
      <RecordList<Shift>
        source={hotelData.useList('GET /hotel/shifts', 'shifts')}
        rowKey={(shift) => shift.shiftId}
        empty={lang('No shift history', 'Hakuna historia ya zamu')}
        columns={[
          codeColumn(lang('Shift', 'Zamu'), (shift) => shift.shiftId.slice(0, 8)),
          dateColumn(lang('Opened', 'Ilifunguliwa'), (shift) => shift.openedAt, { withTime: true, phone: 'wide' }),
          dateColumn(lang('Closed', 'Ilifungwa'), (shift) => shift.closedAt, { withTime: true, phone: 'wide' }),
          amountColumn(lang('Opening cash', 'Fedha za kuanzia'), (shift) => shift.openingCash),
          amountColumn(lang('Closing cash', 'Fedha za kufunga'), (shift) => shift.closingCash),
          textColumn(WORDS.notes(), (shift) => shift.note),
          badgeColumn(WORDS.status(), (shift) => folioStatuses.look(shift.closedAt ? 'closed' : 'open')),
        ]}
      />
    </Screen>
  );
}
