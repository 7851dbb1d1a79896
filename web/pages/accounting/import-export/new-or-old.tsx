import { lang } from '#core/language.ts';
import { succeed } from '#core/requests/request.ts';
import { RadioField } from '#ui/form/choice-field.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';

type Answer = 'new' | 'old';

/** Whether imported invoices are to have a receipt of the tax authority once they are paid. */
export function askNewOrOld(): Promise<Answer | undefined> {
  const question = lang(
    'Are these new invoices, or debts from earlier books that have their TRA receipts?',
    'Je, hizi ni ankara mpya, au madeni ya vitabu vya awali yenye risiti zake za TRA?',
  );
  return openFormDialog<{ answer: Answer | '' }, Answer>({
    id: 'importedInvoicesQuestion',
    size: 'small',
    title: lang('New invoices or old debts?', 'Ankara mpya au madeni ya zamani?'),
    description: question,
    submitLabel: lang('Import', 'Ingiza'),
    initial: { answer: '' },
    // Only a choice: the import sends the request.
    submit: ({ answer }) => (answer ? succeed(answer) : undefined),
    body: ({ fields }) => (
      <RadioField
        field={fields.answer}
        aria-label={question}
        required={lang('Choose what they are.', 'Chagua ni zipi.')}
        layout="cards"
        options={[
          {
            value: 'new',
            label: lang('New invoices', 'Ankara mpya'),
            sub: lang('Each gets its TRA receipt once it is paid.', 'Kila moja hupata risiti ya TRA ikishalipwa.'),
          },
          {
            value: 'old',
            label: lang('Debts from earlier books', 'Madeni ya vitabu vya awali'),
            sub: lang('They have their TRA receipts.', 'Yana risiti zake za TRA.'),
          },
        ]}
      />
    ),
  });
}
