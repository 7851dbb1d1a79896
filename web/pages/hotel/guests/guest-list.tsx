/*
 * Lists the hotel's guests, with a button to register a new one. A click on a row and the row's
 * one action both open the same guest view. The rows come from the list in hotel-data that other
 * screens share, so this screen has no copy of its own to keep up to date.
 */
import { guestName } from '#contract/hotel/guest-name.ts';
import type { Guest } from '#contract/hotel/guests.ts';
import { lang } from '#core/language.ts';
import { useFresh } from '#core/requests/resource.ts';
import { WORDS } from '#ui/common-words.ts';
import { Screen } from '#ui/screen/screen.tsx';
import { numberColumn, phoneColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { actionButton } from '../frame/hotel-actions.ts';
import { tabLabel } from '../frame/sections.ts';
import { guests } from '../hotel-data.ts';
import { showGuest } from '../open-records.ts';
import { idDocuments } from '../terms.ts';

/**
 * The shared list may have been loaded by another screen, so useFresh is called on it before
 * drawing. In the last column a count of 0 becomes null, so a guest with 3 stays shows 3 and one
 * with none has no number.
 */
export function View() {
  useFresh(guests);
  return (
    <Screen id="tab-guests" title={tabLabel('guests')} mainAction={actionButton('new-guest')}>
      <RecordList<Guest>
        source={guests}
        rowKey={(guest) => guest.guestId}
        empty={lang('No guests yet', 'Bado hakuna wageni')}
        columns={[
          textColumn(WORDS.name(), guestName, { strong: true }),
          phoneColumn((guest) => guest.phone),
          textColumn(WORDS.email(), (guest) => guest.email, { phone: 'hidden' }),
          textColumn(lang('ID type', 'Aina ya kitambulisho'), (guest) => idDocuments.label(guest.idDocType), {
            phone: 'hidden',
          }),
          textColumn(lang('ID number', 'Namba ya kitambulisho'), (guest) => guest.idDocNumber, { phone: 'hidden' }),
          textColumn(lang('Nationality', 'Uraia'), (guest) => guest.nationality),
          numberColumn(lang('Stays', 'Mara za kukaa'), (guest) => guest.stayCount || null),
        ]}
        onRowClick={showGuest}
        rowActions={(guest) => [{ label: lang('360 View', 'Wasifu kamili'), run: () => showGuest(guest) }]}
      />
    </Screen>
  );
}
