/*
 * Edits a WhatsApp template in a dialog, to be submitted for approval or kept as a draft. Both
 * ways build the payload with payloadOf, but submission must pass every check while a draft needs
 * just a name. A successful submission also removes the draft it came from, and the dialog closes
 * itself only after a success. The vocabularies also word categories, languages and statuses for
 * the template list.
 */
import { submissionProblem, type TemplateDraft } from '#contract/social-media/template-payload.ts';
import { placeholderNumbers } from '#contract/social-media/whatsapp-template.ts';
import { lang } from '#core/language.ts';
import { Button } from '#ui/actions/button.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { toast } from '#ui/feedback/toast.tsx';
import type { Field, Fields } from '#ui/form/field.ts';
import { FormDialog } from '#ui/form/form-dialog.tsx';
import { FieldSet } from '#ui/form/form-layout.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { confirmedBy, socialData } from '../social-data.ts';
import { failedTo } from './lines.ts';
import { payloadOf, type Samples, type TemplateValues, valuesOf } from './template-values.ts';

/**
 * Each entry holds the English and the Swahili word. Keys are upper case, so a caller must raise a
 * value's case before looking it up.
 */
export const templateCategories = vocabulary({
  UTILITY: ['Utility', 'Huduma'],
  MARKETING: ['Marketing', 'Masoko'],
  AUTHENTICATION: ['Authentication', 'Uthibitishaji'],
});

/**
 * The third word sets the look of the status. UNKNOWN has none and stands in where a listed
 * template has no status, whereas submittedAs takes a missing status as PENDING.
 */
export const reviewStatuses = vocabulary({
  APPROVED: ['Approved', 'Kimeidhinishwa', 'success'],
  PENDING: ['Pending review', 'Kinasubiri ukaguzi', 'warning'],
  REJECTED: ['Rejected', 'Kimekataliwa', 'danger'],
  PAUSED: ['Paused', 'Kimesitishwa', 'warning'],
  DISABLED: ['Disabled', 'Kimezimwa', 'danger'],
  UNKNOWN: ['Unknown', 'Haijulikani'],
});

/** Meta's answer to a submission, which may name no status. */
export const submittedAs = (status = '') => reviewStatuses.label(status.toUpperCase() || 'PENDING');

export const templateLanguages = vocabulary({
  en: ['English', 'Kiingereza'],
  sw: ['Swahili', 'Kiswahili'],
  fr: ['French', 'Kifaransa'],
  ar: ['Arabic', 'Kiarabu'],
});

/**
 * TemplateFields singles out NONE and TEXT; any other kind gets the input for a sample URL, so a
 * kind added here would get it too.
 */
const headerKinds = vocabulary({
  NONE: ['None', 'Hakuna'],
  TEXT: ['Text', 'Maandishi'],
  IMAGE: ['Image', 'Picha'],
  DOCUMENT: ['Document', 'Hati'],
  VIDEO: ['Video', 'Video'],
});

/**
 * A function, so the language is picked when the message is needed. Validation and saveDraft share
 * it.
 */
const nameMissing = () => lang('Enter a template name', 'Andika jina la kiolezo');

/**
 * Draws one sample input for each placeholder in the text and follows the text as it is typed: “Hi
 * {{1}}, {{3}}” asks for 1 and 3. Samples are stored by number, so one whose placeholder is
 * deleted stays in the field and shows again if the placeholder returns.
 */
function SampleFields({
  legend,
  part,
  text,
  field,
}: {
  legend: string;
  part: string;
  text: string;
  field: Field<Samples>;
}) {
  const numbers = placeholderNumbers(text);
  // Without placeholders the whole group disappears, legend included.
  if (numbers.length === 0) return null;
  return (
    <FieldSet legend={legend} description={lang('(required for approval)', '(inahitajika ili kuidhinishwa)')}>
      {numbers.map((number) => {
        const label = lang(`Example for ${part} {{${number}}}`, `Mfano wa {{${number}}}`);
        return (
          <TextField
            key={number}
            label={label}
            value={field.value[number] ?? ''}
            onChange={(typed) => (field.value = { ...field.value, [number]: typed })}
          />
        );
      })}
    </FieldSet>
  );
}

function TemplateFields({ fields }: { fields: Fields<TemplateValues> }) {
  // The header kind decides which inputs show. Switching it hides the others but does not clear
  // them, so going back finds the earlier text still there.
  const header = fields.headerType.value;
  return (
    <>
      <TextField autoFocus id="tcName" field={fields.name} label={WORDS.name()} placeholder="order_ready" />
      <SelectField<string> field={fields.category} label={WORDS.category()} options={templateCategories.options()} />
      <SelectField<string>
        field={fields.language}
        label={lang('Language', 'Lugha')}
        options={templateLanguages.options()}
      />
      <SelectField<string> field={fields.headerType} label={lang('Header', 'Kichwa')} options={headerKinds.options()} />
      {header === 'TEXT' && (
        <TextField wide field={fields.headerText} label={lang('Header text', 'Maandishi ya kichwa')} />
      )}
      {header !== 'TEXT' && header !== 'NONE' && (
        <TextField
          wide
          type="url"
          field={fields.headerSampleUrl}
          label={lang('Public URL of a sample', 'Kiungo cha wazi cha mfano')}
        />
      )}
      <TextAreaField
        id="tcBody"
        rows={4}
        field={fields.bodyText}
        label={lang('Body', 'Ujumbe')}
        hint={lang('Write {{1}}, {{2}} where a value goes.', 'Andika {{1}}, {{2}} pale thamani itakapowekwa.')}
      />
      <TextField wide field={fields.footerText} label={lang('Footer', 'Maneno ya chini')} />
      {header === 'TEXT' && (
        <SampleFields
          legend={lang('Header sample values', 'Mifano ya kichwa')}
          part="header"
          text={fields.headerText.value}
          field={fields.headerSamples}
        />
      )}
      <SampleFields
        legend={lang('Body sample values', 'Mifano ya ujumbe')}
        part="body"
        text={fields.bodyText.value}
        field={fields.bodySamples}
      />
    </>
  );
}

interface EditorProps {
  /**
   * May be empty; the editor then still saves drafts but refuses to submit.
   */
  phoneNumberId: string;
  /**
   * Undefined for a new template. Otherwise its id goes along on saving and serves to delete the
   * draft after submission.
   */
  draft: TemplateDraft | undefined;
  close: () => void;
}

function TemplateEditor({ phoneNumberId, draft, close }: EditorProps) {
  const form = useForm({
    initial: valuesOf(draft?.payload),
    // Guards submission alone, as saveDraft does not pass through here. The number is asked for
    // first, then the name, then whatever submissionProblem finds.
    validate(values) {
      if (!phoneNumberId)
        return lang(
          'Select a WhatsApp number to submit — or use “Save as draft”',
          'Chagua namba ya WhatsApp ili kuwasilisha — au tumia “Hifadhi kama rasimu”',
        );
      const problem = submissionProblem(payloadOf(values));
      // A blank name is reported ahead of the payload's own problem. That problem is an English
      // and Swahili pair, spread into lang; when there is none, its empty value passes through as
      // no error.
      return values.name.trim() ? problem && lang(...problem) : nameMissing();
    },
    submit: (values) =>
      confirmedBy(
        'ok',
        socialData.call('POST /social-media/whatsapp/templates/create', {
          body: { ...payloadOf(values), phoneNumberId },
        }),
      ),
    failure: failedTo(
      lang('could not create', 'hakikuundwa'),
      lang('Network error creating template', 'Hitilafu ya mtandao wakati wa kuunda kiolezo'),
    ),
    onSaved({ status }) {
      toast(lang('Template submitted — status: ', 'Kiolezo kimewasilishwa — hali: ') + submittedAs(status));
      // The template now exists on its own, so the draft it came from is dropped. The request is
      // not awaited, and the dialog closes without waiting for it.
      if (draft)
        void socialData.call('DELETE /social-media/whatsapp/template-drafts', { query: { draftId: draft.draftId } });
      close();
    },
  });

  // Reads the form directly and skips validate, which lets an unfinished template be kept, for
  // instance one with missing samples or no number.
  async function saveDraft(): Promise<unknown> {
    const payload = payloadOf(form.values);
    // Tests the name as payloadOf writes it, not as typed, since that is the name to be stored.
    if (!payload.name) return toast(nameMissing(), 'error');
    // The draft's id goes along when one is being edited; for a new template it is undefined.
    const isSaved = await runRequest({
      request: () =>
        confirmedBy(
          'ok',
          socialData.call('POST /social-media/whatsapp/template-drafts', {
            body: { payload, draftId: draft?.draftId },
          }),
        ),
      success: lang('Draft saved', 'Rasimu imehifadhiwa'),
      failure: failedTo(
        lang('could not save draft', 'rasimu haikuhifadhiwa'),
        lang('Network error saving draft', 'Hitilafu ya mtandao wakati wa kuhifadhi rasimu'),
      ),
    });
    // After a failure the editor stays open with everything typed still in it.
    return isSaved && close();
  }

  return (
    <FormDialog
      id="smTplCreate"
      form={form}
      size="large"
      title={lang('New template', 'Kiolezo kipya')}
      submitLabel={lang('Submit for approval', 'Wasilisha kiidhinishwe')}
      busyLabel={lang('Submitting…', 'Inawasilisha…')}
      footer={
        <Button id="tcSaveDraft" busyLabel={WORDS.saving()} onClick={saveDraft}>
          {lang('Save as draft', 'Hifadhi kama rasimu')}
        </Button>
      }
    >
      <TemplateFields fields={form.fields} />
    </FormDialog>
  );
}

/**
 * Pass a draft to go on with it, or leave it out to start from blank values.
 */
export function openTemplateEditor(phoneNumberId: string, draft?: TemplateDraft) {
  return openDialog((close) => <TemplateEditor phoneNumberId={phoneNumberId} draft={draft} close={close} />);
}
