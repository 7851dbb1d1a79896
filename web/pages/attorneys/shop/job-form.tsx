/*
 * Opens the dialog in which staff enter a document request for a client. Choosing a template
 * brings up its interview questions, whose replies collect in the answers field. On submit,
 * createJob looks the template up again, reduces the answers to its questions and posts the
 * request.
 */
import type { Answers, DocJob } from '#contract/attorneys/shop/shop.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { WORDS } from '#ui/common-words.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { PickerField } from '#ui/form/picker-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { CheckboxField } from '#ui/form/tick-field.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { firm } from '../firm-data.ts';
import { firmFailure, pleaseSelect } from '../firm-failures.ts';
import { useRows } from '../pickers/picker-source.ts';
import { Interview } from './interview.tsx';
import { docTemplates, templateOf } from './shop-data.ts';
import { disclaimerText, docTemplateTitle } from './template-words.ts';

const modes = vocabulary<DocJob['mode']>({
  firm_review: ['The firm reviews it', 'Kampuni inaukagua'],
  diy_download: ['The client pays and downloads it', 'Mteja analipa na kuupakua'],
});

/**
 * The form's own shape, not the request's: email is renamed to submitterEmail on submit, while
 * disclaimerAck travels in the body under its own name.
 */
interface Order extends Pick<DocJob, 'templateId' | 'mode' | 'submitterName'> {
  email: string;
  answers: Answers;
  disclaimerAck: boolean;
}

/**
 * Returns a message instead of a request when the chosen template isn't in the loaded list, so
 * nothing is posted in that case.
 */
function createJob({ email, answers, ...order }: Order) {
  const template = templateOf(order.templateId);
  if (!template) return lang('Template not found', 'Kiolezo hakikupatikana');
  // Starts from the template's questions, which drops replies left over from a template chosen
  // earlier. With questions name and date, the answers {name: ' Asha ', old: 'x'} become {name:
  // 'Asha', date: ''}.
  const asked = (template.interviewSchema?.fields ?? []).map(({ key }) => [key, answers[key]?.trim() ?? '']);
  return firm.call('POST /attorneys/doc-jobs', {
    body: { ...order, submitterEmail: email.trim() || undefined, answers: Object.fromEntries(asked) },
  });
}

export function openJobForm() {
  const templateWord = lang('Template', 'Kiolezo');
  return openFormDialog<Order, unknown>({
    title: lang('New client request', 'Ombi jipya la mteja'),
    initial: { templateId: '', mode: 'firm_review', submitterName: '', email: '', answers: {}, disclaimerAck: false },
    submit: createJob,
    success: lang('Document request created', 'Ombi la waraka limeundwa'),
    failure: firmFailure(),
    // A component in its own right, since useRows is a hook and has to run during a render.
    body: function Fields({ fields }) {
      // Reading the field here ties the questions to the current choice; until a known template is
      // chosen, no interview is drawn.
      const template = templateOf(fields.templateId.value);
      const templates = useRows(docTemplates, (one) => ({
        value: one.templateId,
        label: docTemplateTitle(one),
        sub: formatMoney(one.priceTzs ?? 0),
      }));
      return (
        <>
          <PickerField
            {...templates}
            field={fields.templateId}
            label={templateWord}
            required={pleaseSelect(templateWord)}
          />
          <SelectField field={fields.mode} label={lang('Handling', 'Utaratibu')} options={modes.options()} />
          <TextField required field={fields.submitterName} label={lang('Client’s name', 'Jina la mteja')} />
          <TextField type="email" field={fields.email} label={WORDS.email()} />
          {template && <Interview template={template} answers={fields.answers} />}
          <CheckboxField wide field={fields.disclaimerAck} label={disclaimerText()} />
        </>
      );
    },
  });
}
