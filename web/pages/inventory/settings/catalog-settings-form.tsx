import type { CatalogSettings } from '#contract/inventory/catalog.ts';
import { lang } from '#core/language.ts';
import { mapResult } from '#core/requests/request.ts';
import { useResource } from '#core/requests/resource.ts';
import { tenantId } from '#core/session/session-store.ts';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { RadioField } from '#ui/form/choice-field.tsx';
import { editedSettings } from '#ui/form/edited-record.ts';
import { Form } from '#ui/form/form.tsx';
import { SwitchField } from '#ui/form/tick-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { Screen } from '#ui/screen/screen.tsx';
import { inventoryData, normaliseSettings, storedSettings } from '../catalog/inventory-data.ts';

function savedText({ allowDuplicateNames, wholesalePricing }: CatalogSettings): string {
  const names = allowDuplicateNames
    ? lang('allowed when the code differs', 'yameruhusiwa')
    : lang('still blocked', 'bado yamezuiwa');
  const wholesale = wholesalePricing
    ? lang('on for invoices and quotations.', 'imewashwa kwa ankara na nukuu.')
    : lang('off.', 'imezimwa.');
  return lang(
    `Saved. Duplicate names are ${names}. Wholesale pricing is ${wholesale}`,
    `Imehifadhiwa. Majina yanayojirudia ${names}. Bei ya jumla ${wholesale}`,
  );
}

function SettingsForm({ initial }: { initial: CatalogSettings }) {
  const form = useForm({
    initial,
    record: editedSettings(storedSettings, initial, (settings) => settings),
    async submit(settings) {
      const result = mapResult(
        await inventoryData.call('PUT /inventory/catalog-settings', {
          query: { tenantId: tenantId() },
          body: settings,
        }),
        normaliseSettings,
      );
      return result.ok ? result : lang('Could not save settings.', 'Mipangilio haikuhifadhiwa.');
    },
    onSaved: (saved) => storedSettings.update(() => saved),
  });
  const { fields } = form;

  return (
    <Form form={form} columns={1} busyLabel={WORDS.saving()}>
      <RadioField
        id="invCodeMode"
        label={lang('Items are coded by', 'Bidhaa hutambuliwa kwa')}
        layout="cards"
        field={fields.codeMode}
        options={[
          {
            value: 'sku',
            label: lang('SKU', 'Nambari ya Bidhaa'),
            sub: lang('Your own stock code', 'Namba yako ya stoki'),
          },
          {
            value: 'part_number',
            label: lang('Part Number', 'Nambari ya Sehemu'),
            sub: lang("The maker's number, as for spares", 'Namba ya mtengenezaji, kama ya vipuri'),
          },
        ]}
      />
      <SwitchField
        id="invAllowDupNames"
        label={lang('Allow duplicate names', 'Ruhusu majina yanayojirudia')}
        hint={lang(
          'Two items may share a name when their codes differ.',
          'Bidhaa mbili zinaweza kuwa na jina moja ikiwa namba ni tofauti.',
        )}
        field={fields.allowDuplicateNames}
      />
      <SwitchField
        id="invWholesalePricing"
        label={lang('Wholesale pricing', 'Bei ya jumla')}
        hint={lang(
          'Invoices and quotations use wholesale prices for wholesale customers.',
          'Ankara na nukuu hutumia bei ya jumla kwa wateja wa jumla.',
        )}
        field={fields.wholesalePricing}
      />
      {form.saved.value && (
        <Notice id="invSettingsStatus" tone="success">
          {savedText(form.values)}
        </Notice>
      )}
    </Form>
  );
}

export function View() {
  const current = useResource(() => storedSettings.reload());
  return (
    <Screen title={lang('Catalog settings', 'Mipangilio ya katalogi')} narrow>
      <Card>
        <Loaded resource={current}>{(settings) => <SettingsForm initial={settings} />}</Loaded>
      </Card>
    </Screen>
  );
}
