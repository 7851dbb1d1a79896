import { type ListedShippingZone, regionNames, splitRegions, zoneIdOf } from '#contract/ecommerce/shipping-zone.ts';
import { lang } from '#core/language.ts';
import { api, mapResult } from '#core/request.ts';
import { createResource } from '#core/resource.ts';
import { tenantId } from '#core/session/session-store.ts';
import { tenantApi } from '#core/session/tenant-api.ts';
import { WORDS } from '#ui/common-words.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { MoneyField } from '#ui/form/number-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { runRequest } from '#ui/run-request.ts';
import { Screen } from '#ui/screen.tsx';
import { amountColumn, badgeColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';

const PATH = '/ecommerce/shipping-zones';

const zones = createResource(async () =>
  mapResult(await tenantApi.get<{ shippingZones?: ListedShippingZone[] }>(PATH), (reply) => reply.shippingZones ?? []),
);

function addZone() {
  return openFormDialog({
    id: 'sz-modal',
    title: lang('Add Delivery Zone', 'Ongeza Eneo la Kufikisha'),
    initial: { name: '', regions: '', method: '', price: 0, days: '' },
    submit: ({ name, regions, method, price, days }) =>
      api.post(PATH, {
        tenantId: tenantId(),
        name: name.trim(),
        regions: splitRegions(regions),
        rates: [{ methodName: method.trim() || 'Standard', price, estimatedDays: days.trim() || null }],
      }),
    submitLabel: lang('Add Zone', 'Ongeza Eneo'),
    success: (_zone, { name }) =>
      lang(`Shipping zone "${name.trim()}" created.`, `Eneo la kufikisha "${name.trim()}" limeundwa.`),
    failure: lang('Failed to create zone.', 'Imeshindwa kuunda eneo.'),
    onSaved: () => zones.invalidate(),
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
    confirm: lang('Delete this shipping zone?', 'Ufute eneo hili la kufikisha?'),
    request: () => api.delete(`${PATH}/${encodeURIComponent(zoneIdOf(zone))}`),
    success: lang('Zone deleted.', 'Eneo limefutwa.'),
    failure: lang('Failed to delete zone.', 'Imeshindwa kufuta eneo.'),
    reload: zones,
  });
}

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
          amountColumn(WORDS.price(), (zone) => zone.rates?.[0]?.price ?? 0),
          textColumn(lang('Delivery time', 'Muda'), (zone) => zone.rates?.[0]?.estimated_days),
          badgeColumn(WORDS.status(), () => ({ label: lang('Active', 'Hai'), tone: 'success' })),
        ]}
        rowActions={(zone) => [{ label: WORDS.delete(), danger: true, run: () => deleteShippingZone(zone) }]}
      />
    </Screen>
  );
}
