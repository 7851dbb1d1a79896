/*
 * Opens the dialogs that add a charge to a folio, edit one of its lines, or split a line between
 * two payers. Adding and editing share their checks and most of their fields, while splitting has
 * a form of its own. Editing and splitting also hand the form a way to read the folio's lines
 * again, together with the function that turned the line into form values, so a line read later
 * takes the same shape as the one the form opened on.
 */
import type { Allocation, Folio, FolioLine, LineChanges, LineInput } from '#contract/hotel/stays.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { mapResult } from '#core/requests/request.ts';
import { WORDS } from '#ui/common-words.ts';
import { editedRecord } from '#ui/form/edited-record.ts';
import type { Fields } from '#ui/form/field.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { MoneyField, NumberField } from '#ui/form/number-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { hotelData } from '../hotel-data.ts';
import { addFolioLine, splitFolioLine, updateFolioLine } from '../hotel-writes.ts';
import { failedWithReason, HOTEL_WORDS, lineTypes, payers } from '../terms.ts';

/**
 * Takes the wording first and the typed values later, so each form can have its own messages. A
 * field that passes gives false. A quantity of 0 is refused but a price of 0 is allowed, which is
 * what lets the desk take a booked night off the bill.
 */
const lineChecks =
  (noQuantity: string, belowZero: string) =>
  ({ quantity, unitPrice }: LineChanges) => ({
    quantity: quantity <= 0 && noQuantity,
    unitPrice: unitPrice < 0 && belowZero,
  });

/**
 * Leaves out the line type, which can be chosen when a charge is added but not when it is edited.
 */
function LineFields({ fields }: { fields: Fields<LineChanges> }) {
  return (
    <>
      <TextField
        label={WORDS.description()}
        field={fields.description}
        required={lang('Description required', 'Maelezo yanahitajika')}
      />
      <NumberField label={WORDS.quantity()} field={fields.quantity} required />
      <MoneyField label={lang('Unit price', 'Bei ya kimoja')} field={fields.unitPrice} />
    </>
  );
}

export function addCharge({ folioId }: Folio) {
  return openFormDialog<LineInput, unknown>({
    title: lang('Add charge', 'Ongeza gharama'),
    size: 'small',
    initial: { lineType: 'service', description: '', quantity: 1, unitPrice: 0 },
    validate: lineChecks(
      lang('Qty must be > 0', 'Idadi iwe zaidi ya 0'),
      lang('Price must be >= 0', 'Bei isiwe chini ya 0'),
    ),
    // The type, quantity and price go as typed; only the description loses the spaces around it.
    submit: (line) => addFolioLine(folioId, { ...line, description: line.description.trim() }),
    failure: HOTEL_WORDS.failed(),
    body: ({ fields }) => (
      <>
        <SelectField
          label={lang('Line type', 'Aina ya gharama')}
          field={fields.lineType}
          options={lineTypes.options()}
        />
        <LineFields fields={fields} />
      </>
    ),
  });
}

/**
 * Gives back a function, so nothing is fetched until the form calls it. It reads all lines of the
 * folio, and 'lineId' tells the form which one is meant.
 */
const readLines = (folioId: string) => async () =>
  mapResult(await hotelData.call('GET /hotel/folios/:folioId', { params: { folioId } }), ({ lines }) => lines);

/**
 * Picks just what the form can edit, which keeps the amount and the allocations out of the update.
 */
const lineValues = ({ description, quantity, unitPrice }: FolioLine) => ({ description, quantity, unitPrice });

export function editLine({ folioId }: Folio, line: FolioLine) {
  const { lineId } = line;
  return openFormDialog({
    title: lang('Edit line', 'Hariri gharama'),
    size: 'small',
    initial: lineValues(line),
    record: editedRecord(readLines(folioId), 'lineId', line, lineValues),
    validate: lineChecks(lang('Qty > 0', 'Idadi iwe zaidi ya 0'), lang('Price >= 0', 'Bei isiwe chini ya 0')),
    submit: (typed) => updateFolioLine(folioId, lineId, { ...typed, description: typed.description.trim() }),
    failure: HOTEL_WORDS.failed(),
    body: ({ fields }) => <LineFields fields={fields} />,
  });
}

/** Who was not named is stored in English, and shown as the box's example. */
const typedLabel = (share: Allocation | undefined, unnamed: string) =>
  !share || share.payerLabel === unnamed ? '' : share.payerLabel;

/**
 * Goes by position: the first allocation is the guest's and the second the company's, the order in
 * which splitLine sends them. A line of 100 that was never split starts as 100 and 0. A stored
 * share of 0 stays 0, since only a missing one is replaced.
 */
function sharesOf({ allocations, amount }: FolioLine) {
  const [guest, company] = allocations ?? [];
  return {
    guestShare: guest?.amount ?? amount,
    guestLabel: typedLabel(guest, 'Guest'),
    companyShare: company?.amount ?? 0,
    companyLabel: typedLabel(company, 'Company'),
  };
}

export function splitLine({ folioId }: Folio, line: FolioLine) {
  return openFormDialog({
    title: lang('Split line', 'Gawa gharama'),
    description: dotted(line.description, formatMoney(line.amount)),
    initial: sharesOf(line),
    record: editedRecord(readLines(folioId), 'lineId', line, sharesOf, { together: ['guestShare', 'companyShare'] }),
    // The order matters, because sharesOf reads it back by position. A blank name is stored as
    // 'Guest' or 'Company', and typedLabel looks for those same words to leave the box empty, so
    // they must be changed in both places.
    submit: (shares) =>
      splitFolioLine(folioId, line.lineId, [
        { amount: shares.guestShare, payerLabel: shares.guestLabel.trim() || 'Guest', allocationType: 'room' },
        { amount: shares.companyShare, payerLabel: shares.companyLabel.trim() || 'Company', allocationType: 'company' },
      ]),
    failure: failedWithReason(),
    body: ({ fields }) => (
      <>
        <MoneyField label={lang("Guest's share", 'Sehemu ya mgeni')} field={fields.guestShare} />
        <TextField
          label={lang('First payer', 'Mlipaji wa kwanza')}
          field={fields.guestLabel}
          placeholder={payers.label('Guest')}
        />
        <MoneyField label={lang("Company's share", 'Sehemu ya kampuni')} field={fields.companyShare} />
        <TextField
          label={lang('Second payer', 'Mlipaji wa pili')}
          field={fields.companyLabel}
          placeholder={payers.label('Company')}
        />
      </>
    ),
  });
}
