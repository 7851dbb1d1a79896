/*
 * Lists the hotel's folios by status, starting with the open ones. The chosen status lives in a
 * signal: the filter writes it, and the view then renders again with a new query. A click on a row
 * and its Open action both lead to showFolio.
 */
import { useSignal } from '@preact/signals';
import type { ListedFolio } from '#contract/hotel/stays.ts';
import { lang } from '#core/language.ts';
import { WORDS } from '#ui/common-words.ts';
import { FilterSelect } from '#ui/screen/filter-select.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { badgeColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { tabLabel } from '../frame/sections.ts';
import { phoneOf } from '../guests/guest-phone.ts';
import { hotelData } from '../hotel-data.ts';
import { showFolio } from '../open-records.ts';
import { folioStatuses, HOTEL_WORDS } from '../terms.ts';
import { sumColumns } from './folio-columns.tsx';

export function View() {
  // The signal belongs to this view, so the filter is back at 'open' when the view is mounted
  // anew.
  const status = useSignal('open');
  const folios = hotelData.useList('GET /hotel/folios', 'folios', { query: { status: status.value } });
  // The added choice stands for no particular status. It also brings in the status column, as rows
  // may then differ; with one status chosen, that column would repeat the filter.
  const choices = [...folioStatuses.options(), { value: '', label: lang('All Status', 'Hali Zote') }];
  return (
    <Screen
      id="tab-folios"
      title={tabLabel('folios')}
      controls={
        <FilterSelect
          label={WORDS.status()}
          options={choices}
          value={status.value}
          onChange={(chosen) => (status.value = chosen)}
        />
      }
    >
      <RecordList<ListedFolio>
        source={folios}
        rowKey={(folio) => folio.folioId}
        empty={lang('No open folios', 'Hakuna bili zilizo wazi')}
        columns={[
          textColumn(HOTEL_WORDS.reservation(), (folio) => folio.reservationCode, { nowrap: true }),
          textColumn(HOTEL_WORDS.guest(), (folio) => folio.guestName, {
            detail: (folio) => phoneOf(folio),
            strong: true,
            phone: 'title',
          }),
          textColumn(HOTEL_WORDS.room(), (folio) => folio.roomNumber, { phone: 'double' }),
          ...sumColumns(),
          !status.value && badgeColumn(WORDS.status(), (folio) => folioStatuses.look(folio.status)),
        ]}
        onRowClick={showFolio}
        rowActions={(folio) => [{ label: WORDS.open(), run: () => showFolio(folio) }]}
      />
    </Screen>
  );
}
