import type { AccountingDocument } from '#contract/accounting/document.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { mapResult } from '#core/requests/request.ts';
import { type Resource, useResource } from '#core/requests/resource.ts';
import type { Binding } from '#ui/form/field.ts';
import type { PickerProps } from '#ui/form/options/combobox.tsx';
import { PickerField } from '#ui/form/picker-field.tsx';
import { statusBadge } from './document-labels.ts';

function documentOption(document: AccountingDocument) {
  const { invoiceId, referenceNumber, customerName, status, subject, totalAmount, currencyCode } = document;
  return {
    value: invoiceId,
    label: `${referenceNumber || invoiceId} — ${customerName || lang('Unknown', 'Hajulikani')}`,
    sub: dotted(statusBadge(status).label, subject),
    aside: formatMoney(totalAmount, currencyCode),
    keywords: String(totalAmount),
    document,
  };
}

interface DocumentPickerProps extends Omit<PickerProps<ReturnType<typeof documentOption>>, 'options' | 'load'> {
  documents: Resource<AccountingDocument[]>;
  /** Which of them can be picked. The one already chosen always stays. */
  offers: (document: AccountingDocument) => boolean;
  /** Any text that changes with what `offers` answers. */
  offersKey?: string;
  onPick: (document: AccountingDocument) => void;
}

/** Chooses the document that another one follows, by its number, its customer or its total. */
export function DocumentPicker({
  documents,
  offers,
  offersKey,
  onPick,
  ...props
}: DocumentPickerProps & Binding<string>) {
  const chosenId = props.field?.value ?? props.value;
  const options = useResource(
    async () =>
      mapResult(await documents.load(), (all) =>
        all
          .filter((document) => document.invoiceId === chosenId || (!document.isConfidential && offers(document)))
          .map(documentOption),
      ),
    [offersKey, documents.data],
  );
  const chosen = documents.data?.find(({ invoiceId }) => invoiceId === chosenId);
  return (
    <PickerField
      placeholder={lang('Search by number, name or amount', 'Tafuta kwa namba, jina au kiasi')}
      {...props}
      options={options}
      valueLabel={chosen && documentOption(chosen).label}
      onSelect={({ document }) => onPick(document)}
    />
  );
}
