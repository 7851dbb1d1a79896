/*
 * Creates shipping zones through two short questions and edits them in a full form dialog. A new
 * zone starts with one region and one rate, while the editor handles any number of both. On the
 * way in, a zone's regions become one text and its rates become rows; on submit they are split and
 * cleaned again before the request.
 */
import {
  type ListedShippingZone,
  ratesOf,
  regionNames,
  splitRegions,
  STANDARD_METHOD,
  zoneIdOf,
} from '#contract/ecommerce/shipping-zone.ts';
import { lang } from '#core/language.ts';
import { askAndSend } from '#ui/actions/ask-and-send.ts';
import { WORDS } from '#ui/common-words.ts';
import { editedRecord } from '#ui/form/edited-record.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { NumberField, parseNumber } from '#ui/form/number-field.tsx';
import { RowsField } from '#ui/form/rows-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { vxPrompt } from '#ui/overlay/questions.tsx';
import { storeData } from '../store-data.ts';
import { failed } from '../store-words.ts';

/**
 * Used when the rate question is answered with nothing.
 */
const USUAL_RATE = 5000;

/**
 * Blank input means the usual rate of 5000, and text that `parseNumber` cannot read becomes NaN.
 * Keeping these apart lets an empty answer pass while a mistyped one is refused.
 */
const rateOf = (typed: string) => (typed.trim() ? (parseNumber(typed) ?? Number.NaN) : USUAL_RATE);

export async function addZone(): Promise<void> {
  const name = (
    await vxPrompt(lang('Shipping zone (e.g. Dar es Salaam):', 'Eneo la usafirishaji (mf. Dar es Salaam):'))
  )?.trim();
  // A cancelled question and a name of blanks only both end here, before the rate is asked for.
  if (!name) return;
  await askAndSend({
    question: lang('Shipping rate (TSh):', 'Bei ya usafirishaji (TSh):'),
    // Written as a negated `>=` because every comparison with NaN is false: unreadable text and -1
    // are both refused, while 0 passes as a free rate. A plain `< 0` would let NaN through.
    check: (typed) => !(rateOf(typed) >= 0) && lang('Enter the rate as a number.', 'Weka bei kwa tarakimu.'),
    // The name doubles as the zone's only region, and the one rate gets the standard method; more
    // of either can be added with `editZone`.
    request: (typed) =>
      storeData.call('POST /ecommerce/shipping-zones', {
        body: { name, regions: [name], rates: [{ methodName: STANDARD_METHOD, price: rateOf(typed) }] },
      }),
    success: lang('Shipping zone created', 'Eneo la usafirishaji limeundwa'),
    failure: failed(),
  });
}

/**
 * The same mapping fills the dialog and is handed to `editedRecord`, so a zone read again is
 * described in the same form as the one being edited.
 */
const valuesOf = (zone: ListedShippingZone) => ({
  name: zone.name ?? '',
  regions: regionNames(zone),
  rates: ratesOf(zone),
});

export function editZone(zone: ListedShippingZone) {
  // Each text is used three times in its column: as header, as accessible label and as
  // placeholder.
  const [method, price, eta] = [WORDS.method(), lang('Price (TSh)', 'Bei (TSh)'), lang('ETA', 'Muda')];
  return openFormDialog({
    title: lang('Edit Shipping Zone', 'Hariri Eneo la Usafirishaji'),
    size: 'large',
    initial: valuesOf(zone),
    record: editedRecord(
      () => storeData.rows('GET /ecommerce/shipping-zones', 'shippingZones?'),
      zoneIdOf,
      zone,
      valuesOf,
    ),
    validate: ({ name }) => ({ name: !name.trim() && lang('Enter a zone name', 'Weka jina la eneo') }),
    // A rate row is dropped when its method is blank and its price is 0, even if an ETA was typed.
    // A blank method at 3000 is kept and named with the standard method, and `Express` at 0 is
    // kept as a free rate.
    submit: ({ name, regions, rates }) =>
      storeData.call('PUT /ecommerce/shipping-zones/:zoneId', {
        params: { zoneId: zoneIdOf(zone) },
        body: {
          name: name.trim(),
          regions: splitRegions(regions),
          rates: rates
            .filter((rate) => rate.methodName.trim() || rate.price !== 0)
            .map((rate) => ({
              method_name: rate.methodName.trim() || STANDARD_METHOD,
              price: rate.price,
              estimated_days: rate.estimatedDays,
            })),
        },
      }),
    success: lang('Zone saved', 'Eneo limehifadhiwa'),
    failure: lang('Failed to save zone', 'Imeshindwa kuhifadhi eneo'),
    // `newRow` starts with a blank method and a price of 0, which is exactly what `submit` filters
    // out, so a row added and left untouched is not saved.
    body: ({ fields }) => (
      <>
        <TextField field={fields.name} required label={WORDS.name()} />
        <TextField
          field={fields.regions}
          label={lang('Regions', 'Mikoa')}
          hint={lang('Separate them with commas.', 'Itenganishe kwa koma.')}
        />
        <RowsField
          field={fields.rates}
          label={lang('Rates', 'Bei')}
          newRow={() => ({ methodName: '', price: 0, estimatedDays: '' })}
          addLabel={lang('Add rate', 'Ongeza bei')}
          columns={[
            {
              header: method,
              cell: (rate) => <TextField field={rate.methodName} aria-label={method} placeholder={method} />,
            },
            {
              header: price,
              cell: (rate) => <NumberField whole min={0} field={rate.price} aria-label={price} placeholder={price} />,
            },
            {
              header: eta,
              cell: (rate) => <TextField field={rate.estimatedDays} aria-label={eta} placeholder={eta} />,
            },
          ]}
        />
      </>
    ),
  });
}
