/*
 * Charges a catalogue item to a guest's open folio. chargeToFolio reads the open folios first and
 * opens the form only when there is at least one to choose; otherwise a toast tells why. The form
 * starts from the item's price and, on submit, writes one folio line through addFolioLine.
 */
import type { LineInput, ListedFolio } from '#contract/hotel/stays.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { failureText } from '#core/requests/request.ts';
import type { CatalogueItem } from '#features/menu-catalogue/catalogue-item.ts';
import { ItemPicture } from '#features/menu-catalogue/item-picture.tsx';
import { WORDS } from '#ui/common-words.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { MoneyField, NumberField } from '#ui/form/number-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { phoneOf } from '../guests/guest-phone.ts';
import { hotelData } from '../hotel-data.ts';
import { addFolioLine } from '../hotel-writes.ts';
import { HOTEL_WORDS, lineTypes, roomName } from '../terms.ts';

/**
 * The line types offered in this form; as const keeps the literal values, so lineTypes.label gets
 * known keys and not plain strings.
 */
const SOLD_AS = ['pos', 'minibar', 'service'] as const;

/**
 * Empty strings fall through as well as missing values. With no reservation code, a folio id of
 * 3f9a1c20-77aa is shown as 3f9a1c20, and a nameless guest gets the general word for guest. The
 * balance sits in the label so that similar folios can be told apart.
 */
function folioOption(folio: ListedFolio) {
  const { folioId, reservationCode, guestName, balance, roomNumber } = folio;
  const owed = `${lang('Bal', 'Salio')}: ${formatMoney(balance)}`;
  return {
    value: folioId,
    label: `${reservationCode || folioId.slice(0, 8)} — ${guestName || HOTEL_WORDS.guest()} (${owed})`,
    sub: dotted(roomName(roomNumber), phoneOf(folio)),
  };
}

/**
 * The description is left out of the form's values because the line always takes the item's name.
 * The unit price starts at the catalogue price but can be changed for this charge.
 */
function openChargeForm(item: CatalogueItem, folios: ListedFolio[]) {
  return openFormDialog<Omit<LineInput, 'description'> & { folioId: string }, unknown>({
    title: `${lang('Charge', 'Toza')}: ${item.name}`,
    description: dotted(item.description, formatMoney(item.price)),
    submitLabel: lang('Charge', 'Toza'),
    initial: { folioId: '', quantity: 1, unitPrice: item.price, lineType: 'pos' },
    // A false result means no error. Zero is refused, so an item priced at 0 needs a price typed
    // in before it can be charged.
    validate: ({ unitPrice }) => ({ unitPrice: unitPrice <= 0 && lang('Price must be > 0', 'Bei iwe zaidi ya 0') }),
    // An empty quantity or 0 is sent as 1, matching the placeholder in the field.
    submit: ({ folioId, lineType, quantity, unitPrice }) =>
      addFolioLine(folioId, { lineType, description: item.name, quantity: quantity || 1, unitPrice }),
    failure: lang('Failed to charge', 'Imeshindwa kutoza'),
    success: lang(`${item.name} charged to folio!`, `${item.name} imewekwa kwenye bili!`),
    body: ({ fields }) => (
      <>
        {item.imageUrl && (
          <Row>
            <ItemPicture item={item} size="preview" />
          </Row>
        )}
        <SelectField
          label={lang('Folio', 'Bili')}
          field={fields.folioId}
          options={folios.map(folioOption)}
          required={lang('Select a folio', 'Chagua bili')}
          wide
        />
        <NumberField label={WORDS.quantity()} field={fields.quantity} placeholder="1" min={0} />
        <MoneyField label={lang('Unit price (TZS)', 'Bei ya kimoja (TZS)')} field={fields.unitPrice} required />
        <SelectField
          label={lang('Line type', 'Aina ya gharama')}
          field={fields.lineType}
          options={SOLD_AS.map((value) => ({ value, label: lineTypes.label(value) }))}
        />
      </>
    ),
  });
}

export async function chargeToFolio(item: CatalogueItem): Promise<void> {
  const open = await forDialog(hotelData.rows('GET /hotel/folios', 'folios', { query: { status: 'open' } }));
  // With nothing returned from forDialog there is no result to judge, so the function ends without
  // a toast.
  if (!open) return;
  // The form is not awaited: the promise settles once the dialog has been asked for, not when the
  // charge is saved. A failed read and an empty list both fall through to the toast, with
  // different texts.
  if (open.ok && open.data.length > 0) return void openChargeForm(item, open.data);
  const none = lang('No open folios. Create a stay + folio first.', 'Hakuna bili zilizo wazi. Mwingize mgeni kwanza.');
  toast(open.ok ? none : failureText(open), 'error');
}
