/*
 * Runs the round that turns a stated purpose into a drafted document. The AI first classifies the
 * request, the person then fills in what is missing, and a second call writes the body with those
 * answers. The steps share state through the draft, and their order matters: the type has to be
 * settled before answers are stored under it and before the drafting prompt reads it. Because the
 * person can act during each AI call, the draft is compared with its earlier state before a reply
 * is used. A separate dialog lets the person fix the type, and later rounds respect that choice.
 */
import {
  CATEGORIES,
  categoryOf,
  DOC_TYPES,
  documentTypeOf,
  needsRecipient,
} from '#contract/filing-pro/document-types.ts';
import { lang } from '#core/language.ts';
import { succeed } from '#core/requests/request.ts';
import { Button } from '#ui/actions/button.tsx';
import { Text } from '#ui/display/text.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { FormDialog, openFormDialog } from '#ui/form/form-dialog.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { FILING_WORDS } from '../../words.ts';
import { aiTurn } from '../ai-chat.ts';
import { jsonIn, listIn, textIn } from '../ai-replies.ts';
import { DetailControl } from '../detail-control.tsx';
import { nameOf, typeName } from '../document-data.ts';
import { classifyingPrompt, draftingPrompt, knownFacts } from './drafting-prompts.ts';
import { type Answers, interviewOf, type Question } from './interview.ts';
import { changeType, type SmartDraft } from './smart-state.ts';

interface InterviewProps {
  typeKey: string;
  questions: Question[];
  /**
   * Answers stored for this type in a former round. They prefill the fields and are also what
   * skipping hands back, so text typed before a skip is not taken over.
   */
  earlier: Answers;
  close: (answers: Answers) => void;
}

function Interview({ typeKey, questions, earlier, close }: InterviewProps) {
  const count = questions.length;
  // Submitting sends no request: succeed wraps the answers at once, and close passes them on as
  // the result of the dialog.
  const form = useForm({ initial: { answers: earlier }, submit: ({ answers }) => succeed(answers), onSaved: close });
  const { answers } = form.values;
  const last =
    count === 1
      ? lang('one last detail', 'jambo moja la mwisho')
      : lang(`last ${count} details`, `mambo ${count} ya mwisho`);
  const missing =
    count === 1
      ? lang('Just this one thing is missing', 'Kimebaki kitu kimoja tu')
      : lang(`Just these ${count} things are missing`, `Vimebaki vitu ${count} tu`);
  return (
    <FormDialog
      form={form}
      columns={1}
      title={`${typeName(typeKey)} — ${last}`}
      description={lang(
        `AI already has your company details, the recipient and your signatories. ${missing} — required fields are marked *.`,
        `AI tayari ina taarifa za kampuni, mpokeaji na wasaini wako. ${missing} — sehemu za lazima zina alama *.`,
      )}
    >
      {questions.map(({ key, required, ...question }) => (
        <DetailControl
          key={key}
          {...question}
          required={required && lang(`Please fill: ${question.label}`, `Tafadhali jaza: ${question.label}`)}
          value={answers[key] ?? ''}
          onChange={(answer) => form.set({ answers: { ...answers, [key]: answer } })}
        />
      ))}
      <Button onClick={() => close(earlier)}>{lang('Skip — draft it anyway', 'Ruka — andaa tu')}</Button>
      <Text size="small" tone="neutral">
        {lang(
          'AI will leave [PLACEHOLDERS] you can click and edit in the preview.',
          'AI itaacha [NAFASI] unazoweza kubonyeza na kuhariri kwenye onyesho.',
        )}
      </Text>
    </FormDialog>
  );
}

/** Nothing, when the person closes the questions without answering or skipping them. */
async function clarify(draft: SmartDraft, isRegenerating: boolean): Promise<Answers | undefined> {
  // Answers are stored per document type, so those given for one type are neither lost nor mixed
  // up when another is chosen.
  const typeKey = draft.documentType.value;
  const questions = draft.aiQuestions.value;
  const stored = draft.clarifications.value[typeKey];
  // An empty object means "go on without answers" and is truthy, unlike the undefined of a closed
  // dialog. Since a skip stores an object too, regenerating after a skip does not ask again.
  if (questions.length === 0 || (isRegenerating && stored)) return stored ?? {};
  const answers = await openDialog<Answers>((close) => (
    <Interview typeKey={typeKey} questions={questions} earlier={stored ?? {}} close={close} />
  ));
  // Assigns a new object instead of setting a key, because a signal notifies its readers only when
  // its value is replaced.
  if (answers) draft.clarifications.value = { ...draft.clarifications.value, [typeKey]: answers };
  return answers;
}

function hasNeededRecipient(draft: SmartDraft): boolean {
  // Written on both outcomes, so picking a recipient and trying again also clears the earlier
  // mark.
  draft.lacksRecipient.value = needsRecipient(draft.documentType.value) && !draft.recipient.value;
  if (draft.lacksRecipient.value)
    toast(lang('Please pick a recipient before generating', 'Tafadhali chagua mpokeaji kabla ya kuandaa'), 'error');
  return !draft.lacksRecipient.value;
}

/** `isLate` when the person has closed the document or chosen another type meanwhile. */
async function ask({ generating, documentType, isClosed }: SmartDraft, prompt: string) {
  // Taken before the wait, so that the type at the time of asking can be compared with the type
  // when the reply comes.
  const typeKey = documentType.value;
  generating.value = true;
  const turn = await aiTurn(prompt);
  generating.value = false;
  return { ...turn, isLate: isClosed.value || documentType.value !== typeKey };
}

/** Classifies, asks what is missing, and drafts. The draft on screen stays until a new one has arrived. */
export async function generate(draft: SmartDraft, isRegenerating: boolean) {
  if (!draft.purpose.value.trim())
    return toast(lang('Tell the AI what you want first', 'Iambie AI unachotaka kwanza'), 'error');
  if (!hasNeededRecipient(draft)) return;
  const shownText = () => draft.heading.value + draft.body.value;
  // The text as it stood before the first call. Comparing with it at the end shows whether the
  // person edited the heading or body in the meantime.
  const formerText = shownText();
  const classified = await ask(draft, classifyingPrompt(draft));
  if (classified.isLate) return;
  const verdict = jsonIn(classified.reply);
  if (!verdict)
    return toast(
      classified.needsKey ?? lang('AI did not respond. Please try again.', 'AI haikujibu. Tafadhali jaribu tena.'),
      'error',
    );

  // Has to be recorded before changeType runs below, or keepDraft would have nothing older to go
  // back to.
  const before = { type: draft.documentType.value, template: draft.template.value };
  function keepDraft() {
    // With a body on screen, type and template must return to the ones it was written for. Without
    // one there is no text to match, so the newly picked type stays.
    if (!draft.body.value) return;
    draft.documentType.value = before.type;
    draft.template.value = before.template;
  }
  // A key that is not among the known types falls back to the current type.
  const picked = documentTypeOf(textIn(verdict.documentType))?.key ?? draft.documentType.value;
  // A type fixed by the person wins over a different pick. The AI's questions and heading were
  // made for its own pick, so both are discarded below.
  const isOverruled = draft.isOverridden.value && picked !== draft.documentType.value;
  if (!isOverruled) changeType(draft, picked);
  draft.aiPicked.value = true;
  draft.aiQuestions.value = isOverruled ? [] : interviewOf(verdict.questions, knownFacts(draft));
  // The recipient is checked again because the new type may need one where the old did not. Three
  // results are possible: false for a missing recipient, undefined for closed questions, otherwise
  // the answers. Only undefined restores the old type; after false the new one stays while the
  // person picks a recipient.
  const answers = hasNeededRecipient(draft) && (await clarify(draft, isRegenerating));
  if (answers === undefined) keepDraft();
  if (!answers) return;

  const heading = isOverruled ? '' : textIn(verdict.heading);
  const { reply, isLate } = await ask(draft, draftingPrompt(draft, heading, answers));
  // Does not call keepDraft, which would overwrite a type the person has just chosen.
  if (isLate) return;
  const written = jsonIn(reply);
  // Paragraphs are joined by a blank line. A reply that is not JSON is used as the body as it
  // stands, while a missing or blank one leads to the error below.
  const body = written ? listIn(written.paragraphs).map(textIn).join('\n\n') : reply?.trim();
  if (!body) {
    keepDraft();
    return toast(
      lang('AI did not draft the body. Please try again.', 'AI haikuandika maandishi. Tafadhali jaribu tena.'),
      'error',
    );
  }
  // Edits made while the AI was working win: the new text is dropped, and the type goes back to
  // the one the edited text belongs to.
  if (shownText() !== formerText) {
    keepDraft();
    return toast(FILING_WORDS.textKept(), 'warning');
  }
  // A document of another kind must not replace the one that has been saved.
  if (categoryOf(draft.documentType.value) !== categoryOf(before.type)) draft.docId.value = undefined;
  // The heading of the drafting reply comes first, the one from classification is the fallback.
  draft.heading.value = textIn(written?.heading) || heading;
  draft.body.value = body;
}

export function openTypeOverride(draft: SmartDraft) {
  const options = CATEGORIES.flatMap((category) =>
    DOC_TYPES.filter((type) => type.category === category.key).map((type) => ({
      value: type.key,
      label: nameOf(type),
      group: nameOf(category),
    })),
  );
  return openFormDialog({
    title: lang('Override AI pick', 'Badilisha chaguo la AI'),
    size: 'small',
    initial: { typeKey: draft.documentType.value },
    // Starts no drafting itself. The mark is set even if the same type is confirmed, and from then
    // on generate keeps this type against a different pick.
    submit({ typeKey }) {
      changeType(draft, typeKey);
      draft.isOverridden.value = true;
      return succeed(typeKey);
    },
    body: ({ fields }) => (
      <SelectField
        field={fields.typeKey}
        options={options}
        label={lang('Document type', 'Aina ya hati')}
        hint={lang(
          'Changing the type and regenerating will redraft your document in the new format.',
          'Ukibadilisha aina na kuandaa upya, hati itaandikwa kwa mpangilio mpya.',
        )}
      />
    ),
  });
}
