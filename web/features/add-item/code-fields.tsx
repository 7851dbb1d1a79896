/*
 * Provides the SKU and barcode fields of the item form, with suggestions drawn from codes already
 * in the catalogue. The SKU is either generated and read-only or typed by hand, as the form's
 * `isSkuTyped` value says. A barcode can be typed, scanned or generated at any time.
 */
import { useRef } from 'preact/hooks';
import { lang } from '#core/language.ts';
import { catalogue } from '#features/item-catalogue/catalogue.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import type { Fields } from '#ui/form/field.ts';
import { TextField } from '#ui/form/text-field.tsx';
import { randomEan13, vexlaGenSku } from './item-codes.ts';
import type { ItemValues } from './item-values.ts';

const MOST_SUGGESTIONS = 8;

function knownCodes(kind: 'sku' | 'barcode', typed: string): string[] {
  const query = typed.trim().toLowerCase();
  const codes = new Set(catalogue.data?.map((item) => item[kind] ?? ''));
  // The iterator is lazy, so the search stops at the eighth match. An empty query is contained in
  // every code and therefore gives the first eight.
  return codes
    .values()
    .filter((code) => code !== '' && code.toLowerCase().includes(query))
    .take(MOST_SUGGESTIONS)
    .toArray();
}

export function SkuField({ fields }: { fields: Fields<ItemValues> }) {
  const box = useRef<HTMLInputElement>(null);
  const isTyped = fields.isSkuTyped.value;

  function switchMode() {
    fields.isSkuTyped.value = !isTyped;
    // `isTyped` still holds the mode from before the switch. Going back to automatic replaces the
    // typed SKU with a fresh one, while going to typing keeps the generated code and selects it,
    // so the first key replaces it.
    if (isTyped) fields.sku.value = vexlaGenSku();
    else box.current?.select();
  }

  return (
    <TextField
      id="vxai-sku"
      field={fields.sku}
      label="SKU"
      inputRef={box}
      readOnly={!isTyped}
      placeholder={lang('Type a SKU or leave empty to auto-generate', 'Andika SKU au acha wazi itengenezwe')}
      suggestions={isTyped ? knownCodes('sku', fields.sku.value) : undefined}
      labelAction={
        <Button id="vxai-sku-edit" variant="link" onClick={switchMode}>
          {isTyped ? lang('Auto', 'Otomatiki') : WORDS.edit()}
        </Button>
      }
    />
  );
}

export function BarcodeField({ fields }: { fields: Fields<ItemValues> }) {
  return (
    <TextField
      id="vxai-barcode"
      field={fields.barcode}
      label={lang('Barcode', 'Msimbopau')}
      suggestions={knownCodes('barcode', fields.barcode.value)}
      // A scanner ends its code with Enter, which would save a half-filled item.
      onKeyDown={(event) => event.key === 'Enter' && event.preventDefault()}
      labelAction={
        <Button
          variant="link"
          title={lang('Auto-generate Barcode', 'Tengeneza msimbopau')}
          onClick={() => (fields.barcode.value = randomEan13())}
        >
          {lang('Auto-generate EAN-13', 'Tengeneza EAN-13')}
        </Button>
      }
    />
  );
}
