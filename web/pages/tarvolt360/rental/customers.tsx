/*
 * Shows who has hired vehicles and which identity documents are on record. The customer rows are
 * not stored as such: they are worked out from the bookings at drawing time, so a change to a
 * booking changes the customer's count, spend and last date. The identity documents are records of
 * their own, listed with the customer name they carry and not joined to the rows above.
 */
import { lang } from '#core/language.ts';
import { WORDS } from '#ui/common-words.ts';
import { Screen } from '#ui/screen/screen.tsx';
import { amountColumn, badgeColumn, dateColumn, numberColumn, textColumn } from '#ui/table/columns.tsx';
import { DerivedList } from '../register/derived-list.tsx';
import { label, statusLook } from '../register/display.ts';
import { newAction } from '../register/openers.ts';
import { rowsOf } from '../register/records.ts';
import { RegisterList } from '../register/register-list.tsx';
import { TRADE } from '../register/trade-words.ts';
import { rentalCustomers } from './rental-figures.ts';

/**
 * Taken from the function's result, so the columns below stop compiling if a field they read is
 * dropped there.
 */
type Customer = ReturnType<typeof rentalCustomers>[number];

/**
 * The name serves as the row key, so `rentalCustomers` must give one row for a name. An empty name
 * is kept as the key and gets the walk-in wording in the column alone.
 */
export function View() {
  return (
    <Screen
      title={lang('Rental customers', 'Wateja wa ukodishaji')}
      mainAction={newAction('kyc', lang('KYC doc', 'Kitambulisho'))}
    >
      <DerivedList<Customer>
        from={['rental_booking']}
        rows={() => rentalCustomers(rowsOf('rental_booking'))}
        rowKey={(customer) => customer.name}
        search={lang('Search customer…', 'Tafuta mteja…')}
        empty={lang(
          'No customers yet — they link from CRM when you create bookings.',
          'Bado hakuna wateja — huunganishwa kutoka CRM unapokodisha.',
        )}
        columns={[
          textColumn(WORDS.customer(), (customer) => customer.name || lang('Walk-in', 'Mteja wa kawaida'), {
            strong: true,
          }),
          numberColumn(TRADE.bookings(), (customer) => customer.bookings),
          amountColumn(lang('Total spend', 'Jumla aliyotumia'), (customer) => customer.spend),
          dateColumn(lang('Last booking', 'Mara ya mwisho'), (customer) => customer.last),
        ]}
      />
      <RegisterList<'rental_kyc_document'>
        type="rental_kyc_document"
        heading={lang('KYC documents', 'Vitambulisho vya wateja')}
        empty={lang('No KYC documents yet.', 'Bado hakuna vitambulisho.')}
        columns={[
          textColumn(WORDS.customer(), (document) => document.customerName, { strong: true }),
          textColumn(TRADE.document(), (document) => label(document.documentType)),
          textColumn(lang('Number', 'Namba'), (document) => document.documentNumber),
          dateColumn(TRADE.expiry(), (document) => document.expiryDate),
          badgeColumn(WORDS.status(), (document) => statusLook(document.verificationStatus)),
        ]}
      />
    </Screen>
  );
}
