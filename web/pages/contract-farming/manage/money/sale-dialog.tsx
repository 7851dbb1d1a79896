/*
 * Asks for the details of a sale, stores it among the farm's revenues and then tries to post it to
 * Accounting. The order matters: `addSale` writes the record while the form is being submitted,
 * and the posting starts after the dialog has given the sale back. A posting that is not confirmed
 * therefore changes the message the member sees, not whether the sale was kept.
 */
import { today } from '#contract/calendar-day.ts';
import { idsOf, namesOf } from '#contract/farming/manage/farm-index.ts';
import type { Sale } from '#contract/farming/manage/farm-records.ts';
import { lang } from '#core/language.ts';
import { succeed } from '#core/requests/request.ts';
import { WORDS } from '#ui/common-words.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { DateField } from '#ui/form/date-field.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { MoneyField, NumberField } from '#ui/form/number-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { addRecords, newRecordId } from '../../store/farm-store.ts';
import { fanOutSale } from '../../store/postings.ts';
import { UnitField } from '../fields.tsx';
import { PlaceField, placeWithId } from '../places/place-field.tsx';

/**
 * What the form holds while it is being filled in. The two numbers are null while their fields are
 * empty, which `addSale` turns into 0.
 */
interface Values {
  placeId: string;
  buyer: string;
  qtySold: number | null;
  unit: string;
  totalAmount: number | null;
  date: string;
}

/**
 * Copies the place's names into the sale beside its ids, so that the sale can still be labelled
 * when the place is gone; `placeColumn` falls back on those names.
 */
function addSale({ placeId, buyer, qtySold, unit, totalAmount, date }: Values): Sale {
  const place = placeWithId(placeId);
  const sale = {
    id: newRecordId('rev'),
    ...idsOf(place),
    ...namesOf(place),
    qtySold: qtySold ?? 0,
    unit: unit.trim(),
    buyer: buyer.trim(),
    totalAmount: totalAmount ?? 0,
    date,
  };
  addRecords('revenues', sale);
  return sale;
}

export async function openSaleDialog(placeId = ''): Promise<void> {
  const initial: Values = { placeId, buyer: '', qtySold: null, unit: '', totalAmount: null, date: today() };
  const sale = await openFormDialog<Values, Sale>({
    title: lang('Record Sale', 'Rekodi Mauzo'),
    description: lang('The sale becomes an invoice in Accounting.', 'Mauzo yatakuwa ankara kwenye Uhasibu.'),
    initial,
    body: ({ fields }) => (
      <>
        <PlaceField field={fields.placeId} />
        <TextField label={lang('Buyer', 'Mnunuzi')} field={fields.buyer} />
        <DateField label={WORDS.date()} required field={fields.date} />
        <NumberField label={lang('Quantity sold', 'Kiasi kilichouzwa')} nullable min={0} field={fields.qtySold} />
        <UnitField field={fields.unit} />
        <MoneyField
          label={lang('Total amount', 'Jumla ya mauzo')}
          nullable
          min={1}
          required
          field={fields.totalAmount}
        />
      </>
    ),
    // The sale is already stored when this returns; `succeed` hands it to the dialog as its
    // result.
    submit: (values) => succeed(addSale(values)),
  });
  // Without a sale the form was left unsubmitted, so nothing was stored and there is nothing to
  // post.
  if (!sale) return;

  // A false answer leaves the sale in the list, where its row still has a post action.
  if (await fanOutSale(sale)) {
    toast(lang('Sale recorded and posted to Accounting.', 'Mauzo yamerekodiwa na kuingizwa kwenye Uhasibu.'));
  } else {
    toast(
      lang(
        'Sale recorded, but not confirmed in Accounting.',
        'Mauzo yamerekodiwa, lakini hayajathibitishwa kwenye Uhasibu.',
      ),
      'warning',
    );
  }
}
