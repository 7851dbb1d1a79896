import { useSignal } from '@preact/signals';
import { useMemo, useRef } from 'preact/hooks';
import type { AccountingDocument, DocumentType } from '#contract/accounting/document.ts';
import { lang } from '#core/language.ts';
import { failureText, mapResult } from '#core/requests/request.ts';
import { MOST_IN_HAND } from '#shell/search/searched-list.ts';
import { toast } from '#ui/feedback/toast.tsx';
import type { Field } from '#ui/form/field.ts';
import type { PickerProps } from '#ui/form/options/combobox.tsx';
import { PickerField } from '#ui/form/picker-field.tsx';
import { booksVersion } from '../accounting-api.ts';
import { documentFinder, documentOption, type FinderKeys } from './document-finder.ts';
import { documentWithId } from './document-requests.ts';

type DocumentOption = ReturnType<typeof documentOption>;

interface DocumentPickerProps extends Omit<PickerProps<DocumentOption>, 'options' | 'load' | 'search'> {
  field: Field<string>;
  documentType: DocumentType;
  /** Narrows them on the server. `offers` must say the same. */
  only?: FinderKeys;
  /** Which of them can be picked. The one already chosen always stays. */
  offers: (document: AccountingDocument) => boolean;
  /** Hears at once of another choice, and of none once the box is left. A slip while typing in it is neither. */
  onChange?: (invoiceId: string) => void;
  /** Gets the chosen document with its lines, once they have come. */
  onPick: (document: AccountingDocument) => void;
}

/** Chooses the document that another one follows, by its number, its customer or its total. */
export function DocumentPicker({
  field,
  documentType,
  only = {},
  offers,
  onChange,
  onPick,
  ...props
}: DocumentPickerProps) {
  const { customerId, status } = only;
  const find = useMemo(
    () => documentFinder(documentType, { customerId, status }),
    [documentType, customerId, status, booksVersion.value],
  );
  const chosenId = field.value;
  const chosen = chosenId ? documentWithId(chosenId).data : undefined;
  const reading = useRef('');
  /** What was chosen, with its lines here, while something else is typed in its place. */
  const typedOver = useRef('');

  // A short list is in hand once it has been read, so that a number that was only typed is chosen, too.
  const inHand = useSignal<{ by: typeof find; options: DocumentOption[] } | undefined>(undefined);
  const options = inHand.value?.by === find ? inHand.value.options : undefined;

  async function search(text: string) {
    const isOffered = (document: AccountingDocument) =>
      document.invoiceId === field.value || (!document.isConfidential && offers(document));
    const found = await find(text);
    const offered = mapResult(found, (documents) => documents.filter(isOffered).map(documentOption));
    const isWhole = found.ok && text === '' && found.data.length < MOST_IN_HAND;
    if (offered.ok && isWhole) inHand.value = { by: find, options: offered.data };
    return offered;
  }

  async function pick(invoiceId: string) {
    reading.current = invoiceId;
    const read = await documentWithId(invoiceId).reload();
    if (reading.current === invoiceId) reading.current = '';
    // Something else may have been chosen by now.
    if (field.value !== invoiceId) return;
    if (read.ok) return onPick(read.data);
    field.value = '';
    onChange?.('');
    toast(failureText(read, lang('This document was not found.', 'Hati hii haikupatikana.')), 'error');
  }

  function choose(invoiceId: string) {
    const isSame = invoiceId === typedOver.current;
    typedOver.current = '';
    if (isSame) return;
    onChange?.(invoiceId);
    void pick(invoiceId);
  }

  function settle() {
    if (typedOver.current && !field.value) onChange?.('');
    typedOver.current = '';
  }

  return (
    <PickerField
      placeholder={lang('Search by number, name or amount', 'Tafuta kwa namba, jina au kiasi')}
      {...props}
      field={field}
      onChange={(id) => !id && reading.current !== chosenId && (typedOver.current = chosenId)}
      onSettled={settle}
      options={options}
      search={options ? undefined : search}
      ofPeople
      valueLabel={chosen && documentOption(chosen).label}
      onSelect={({ value }) => choose(value)}
    />
  );
}
