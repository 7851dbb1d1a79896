/*
 * Lists the company's delivery zones in a table, and lets the user add one through a form dialog
 * or delete one after a confirmation. The table reads the shared `zones` list, while adding and
 * deleting go through `companyData.call` on the same shipping-zone endpoints. Names, regions,
 * rates and ids are read through the contract's helpers where a listed zone needs unpacking, so
 * the screen itself holds no state.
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
import { companyData } from '#core/session/company-data.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { MoneyField } from '#ui/form/number-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { amountColumn, badgeColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';

/**
 * Created once for the module rather than inside `View`, so drawing the screen again does not make
 * a new list.
 */
const zones = companyData.list('GET /ecommerce/shipping-zones', 'shippingZones?');

/**
 * Collects one zone with one rate. The form keeps regions and delivery time as plain text, and
 * they take their stored shape only in `submit`.
 */
function addZone() {
  return openFormDialog({
    id: 'sz-modal',
    title: lang('Add Delivery Zone', 'Ongeza Eneo la Kufikisha'),
    initial: { name: '', regions: '', method: '', price: 0, days: '' },
    // Blank optional fields are settled here. A method of "  " trims to an empty string and
    // becomes `STANDARD_METHOD`, and a blank delivery time is sent as null. `rates` is a list,
    // though this form always sends exactly one entry.
    submit: ({ name, regions, method, price, days }) =>
      companyData.call('POST /ecommerce/shipping-zones', {
        body: {
          name: name.trim(),
          regions: splitRegions(regions),
          rates: [{ methodName: method.trim() || STANDARD_METHOD, price, estimatedDays: days.trim() || null }],
        },
      }),
    submitLabel: lang('Add Zone', 'Ongeza Eneo'),
    // Trims the name again because the form still holds it as typed, so the message matches what
    // was sent.
    success: (_zone, { name }) =>
      lang(`Shipping zone "${name.trim()}" created.`, `Eneo la kufikisha "${name.trim()}" limeundwa.`),
    failure: lang('Failed to create zone.', 'Imeshindwa kuunda eneo.'),
    body: ({ fields }) => (
      <>
        <TextField
          id="sz-name"
          field={fields.name}
          label={lang('Zone name', 'Jina la eneo')}
          required={lang('Zone name is required.', 'Jina la eneo linahitajika.')}
        />
        <TextField
          id="sz-method"
          field={fields.method}
          label={lang('Delivery method', 'Njia ya kufikisha')}
          placeholder="Standard"
        />
        <TextField
          wide
          id="sz-regions"
          field={fields.regions}
          label={lang('Regions', 'Mikoa')}
          placeholder="Arusha, Moshi"
          hint={lang('Separate them with commas.', 'Itenganishe kwa koma.')}
        />
        <MoneyField id="sz-price" field={fields.price} label={WORDS.price()} />
        <TextField
          id="sz-days"
          field={fields.days}
          label={lang('Delivery time', 'Muda wa kufikisha')}
          placeholder={lang('2-3 days', 'Siku 2-3')}
        />
      </>
    ),
  });
}

function deleteShippingZone(zone: ListedShippingZone) {
  return runRequest({
    confirm: lang('Delete this shipping zone?', 'Futa eneo hili la kufikisha?'),
    // Passed as a function so that building these options sends nothing. The id comes from
    // `zoneIdOf`, the same helper that keys the table rows.
    request: () =>
      companyData.call('DELETE /ecommerce/shipping-zones/:zoneId', { params: { zoneId: zoneIdOf(zone) }, bare: true }),
    success: lang('Zone deleted.', 'Eneo limefutwa.'),
    failure: lang('Failed to delete zone.', 'Imeshindwa kufuta eneo.'),
  });
}

/**
 * Price and delivery time come from a zone's first rate alone: with rates of 5000 and 9000 the row
 * shows 5000. A zone without rates shows a price of 0 and no delivery time.
 */
export function View() {
  return (
    <Screen
      title={lang('Delivery Zones', 'Maeneo ya Kufikisha')}
      description={lang(
        'Where your online store delivers, and at what price.',
        'Duka lako la mtandaoni linafikisha wapi, na kwa bei gani.',
      )}
      mainAction={{ label: lang('Add Zone', 'Ongeza Eneo'), run: () => void addZone() }}
    >
      <RecordList<ListedShippingZone>
        source={zones}
        rowKey={(zone) => zoneIdOf(zone)}
        empty={lang(
          'No delivery zones configured. Add your first zone.',
          'Hakuna maeneo ya kufikisha. Ongeza eneo lako la kwanza.',
        )}
        columns={[
          textColumn(lang('Zone', 'Eneo'), (zone) => zone.name, { strong: true }),
          textColumn(lang('Regions', 'Mikoa'), regionNames),
          amountColumn(WORDS.price(), (zone) => ratesOf(zone)[0]?.price ?? 0),
          textColumn(lang('Delivery time', 'Muda'), (zone) => ratesOf(zone)[0]?.estimatedDays),
          badgeColumn(WORDS.status(), () => ({ label: lang('Active', 'Hai'), tone: 'success' })),
        ]}
        rowActions={(zone) => [{ label: WORDS.delete(), danger: true, run: () => deleteShippingZone(zone) }]}
      />
    </Screen>
  );
}
