import { signal } from '@preact/signals';
import type { ComponentType } from 'preact';
import { isItemRow } from '#features/line-sheet/sheet-row.ts';
import type { DocumentForm } from '../documents/document-values.ts';

/**
 * The law-firm module's notice that tax on fees is compulsory. It calls `onActive` when those rules apply.
 * @public
 */
export const legalFeeNoticeSlot = signal<ComponentType<{ onActive: (rates: { vatRate: number }) => void }>>();

export function LegalFeeNotice({ form }: { form: DocumentForm }) {
  const Notice = legalFeeNoticeSlot.value;
  const { rows } = form.fields;

  function taxUntaxedLines({ vatRate }: { vatRate: number }) {
    rows.value = rows.value.map((row) =>
      isItemRow(row) && row.taxRate === 0 ? { ...row, taxRate: vatRate, taxId: '' } : row,
    );
  }

  return Notice ? <Notice onActive={taxUntaxedLines} /> : null;
}
