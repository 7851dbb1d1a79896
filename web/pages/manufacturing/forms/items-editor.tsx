import { useMemo } from 'preact/hooks';
import type { ItemRow } from '#contract/manufacturing/action.ts';
import { lang } from '#core/language.ts';
import { useFresh } from '#core/requests/resource.ts';
import { catalogue as inventory } from '#features/item-catalogue/catalogue.ts';
import { ItemRowsField } from '#features/manufacturing-records/item-rows-field.tsx';
import { Button } from '#ui/actions/button.tsx';
import type { Fields } from '#ui/form/field.ts';
import { TextAreaField } from '#ui/form/text-field.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { Segmented } from '#ui/screen/tabs.tsx';
import { plantMode } from '../frame/plant-mode.ts';
import type { PlainForm, Typed } from './plain-form.ts';

export interface ItemsValues {
  entry: 'rows' | 'lines';
  rows: ItemRow[];
  lines: string;
}

function examples(): { item: string; lines: string } {
  switch (plantMode.value?.id) {
    case 'restaurant':
      return {
        item: lang('Example: Sugar or Cooking oil', 'Mfano: Sukari au Mafuta ya kupikia'),
        lines: lang('Rice, 0.3, kg\nBeef, 0.15, kg', 'Wali, 0.3, kg\nNyama, 0.15, kg'),
      };
    case 'crushing-minerals':
      return {
        item: lang('Example: 20mm aggregate or CRR blend', 'Mfano: Kokoto 20mm au CRR'),
        lines: lang('Diesel, 500, litre\nExplosives, 25, kg', 'Dizeli, 500, lita\nVilipuzi, 25, kg'),
      };
    default:
      return {
        item: lang('Example: 25kg maize flour or Gas Complete', 'Mfano: Unga wa sembe 25kg au Gas Complete'),
        lines: lang('Sugar, 25, kg\nFlour, 10, kg', 'Sukari, 25, kg\nUnga, 10, kg'),
      };
  }
}

interface ItemsEditorProps {
  items: NonNullable<PlainForm['items']>;
  fields: Fields<ItemsValues>;
  typed: Typed;
}

/** The items of a form, as rows or as pasted lines. */
export function ItemsEditor({ items, fields, typed }: ItemsEditorProps) {
  useFresh(inventory);
  const suggestions = useMemo(
    () =>
      (inventory.data ?? []).map(({ name, sku, itemType, unitOfMeasure }) => ({
        value: name,
        label: name,
        sub: itemType === 'package' ? `${sku} package` : sku,
        unit: unitOfMeasure,
      })),
    [inventory.data],
  );
  const offer = items.offer?.(typed);
  const isRows = fields.entry.value === 'rows';
  const look = { label: items.label(), hint: items.hint?.() };

  return (
    <>
      <Row justify="between">
        <Segmented
          label={look.label}
          options={[
            { value: 'rows', label: lang('Rows', 'Mistari') },
            { value: 'lines', label: lang('Paste a list', 'Bandika orodha') },
          ]}
          value={fields.entry.value}
          onChange={(entry) => (fields.entry.value = entry)}
        />
        {offer && isRows && (
          <Button size="small" variant="link" onClick={() => (fields.rows.value = offer.rows)}>
            {offer.label}
          </Button>
        )}
      </Row>
      {isRows ? (
        <ItemRowsField
          {...look}
          field={fields.rows}
          suggestions={suggestions}
          placeholder={examples().item}
          addLabel={lang('Add item', 'Ongeza kitu')}
        />
      ) : (
        <TextAreaField {...look} field={fields.lines} rows={5} placeholder={examples().lines} />
      )}
    </>
  );
}
