/*
 * Draws the application form for one job, and swaps it for a confirmation once the draft's
 * progress reaches `sent`. The draft passed in owns the answers, files, problems and progress. The
 * components here read these while rendering and hand edits back through `answer` and `attach`.
 * Submitting only calls the draft; the result comes back as a new progress value, which turns into
 * a banner, field errors or the confirmation. After such a change the panel brings the outcome
 * into view.
 */
import { Check } from 'lucide-preact';
import { useEffect, useRef } from 'preact/hooks';
import { MAX_FILE_MEGABYTES, type ApplicationProblem } from '#contract/recruiting/application.ts';
import type { FormField } from '#contract/recruiting/library.ts';
import { lang } from '#core/language.ts';
import { ApplicationField } from '#features/job-posting/application-field.tsx';
import { inReadersLanguage } from '#features/job-posting/default-words.ts';
import { Button, LinkButton } from '#ui/actions/button.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { phoneAdvice } from '#ui/form/phone-problem.ts';
import { boardLink } from '../site/site-links.ts';
import type { ApplicationDraft } from './application-draft.ts';

/**
 * The entries are functions, so the words are chosen when a field is drawn and follow the reader's
 * current language. The `Record` type makes a newly added `ApplicationProblem` a type error until
 * it has a text here.
 */
const PROBLEM_TEXTS: Record<ApplicationProblem, () => string> = {
  required: () => lang('This field is required', 'Sehemu hii inahitajika'),
  invalidEmail: () => lang('Enter a valid email address', 'Weka anwani sahihi ya barua pepe'),
  invalidPhone: phoneAdvice,
  invalidUrl: () => lang('Enter a valid web address', 'Weka anwani sahihi ya tovuti'),
  fileTooBig: () =>
    lang(`The file is larger than ${MAX_FILE_MEGABYTES} MB`, `Faili ni kubwa kuliko MB ${MAX_FILE_MEGABYTES}`),
  fileType: () => lang('This kind of file is not accepted', 'Aina hii ya faili haikubaliki'),
};

/**
 * Works on a copy, so the draft's own field keeps its original wording and `fieldId`. An empty or
 * missing `helpText` spreads nothing and the field stays as it was.
 */
const translated = (field: FormField): FormField => ({
  ...field,
  label: inReadersLanguage(field.label),
  ...(field.helpText && { helpText: inReadersLanguage(field.helpText) }),
});

export function AllJobsLink() {
  return <LinkButton href={boardLink()}>{lang('View all jobs', 'Tazama kazi zote')}</LinkButton>;
}

/**
 * The `status` role announces the message to screen readers, and is also what the effect in
 * `ApplicationPanel` searches for when it scrolls to the outcome.
 */
function Sent({ message }: { message: string }) {
  return (
    <div class="application-sent" role="status">
      <span class="application-tick">
        <Check size={32} aria-hidden="true" />
      </span>
      <h2>{lang('Application sent', 'Maombi yametumwa')}</h2>
      <p class="muted">{message}</p>
      <AllJobsLink />
    </div>
  );
}

/**
 * An empty string means no banner. `closed` has a fixed text, while `failed` prefers the message
 * carried by the progress and falls back to a general one.
 */
function bannerText({ progress, problems }: ApplicationDraft): string {
  const now = progress.value;
  if (now.step === 'closed') {
    return lang('Applications for this job have closed.', 'Muda wa kuomba kazi hii umekwisha.');
  }
  if (now.step === 'failed') {
    return (
      now.message || lang('We could not send your application. Please try again.', 'Maombi hayakutumwa. Jaribu tena.')
    );
  }
  // The step alone is not enough: once no field has a problem left, the banner goes even if the
  // step still reads `invalid`.
  const hasProblems = now.step === 'invalid' && Object.values(problems.value).some(Boolean);
  return hasProblems ? lang('Please fix the highlighted fields.', 'Tafadhali rekebisha sehemu zilizoangaziwa.') : '';
}

/**
 * The browser's own validation is off (`noValidate`), so problems appear only through the draft.
 * The reminder to choose files again shows while `lacksFiles` is set and no file is held;
 * attaching a single file hides it.
 */
function ApplicationForm({ draft }: { draft: ApplicationDraft }) {
  const banner = bannerText(draft);
  function submit(event: Event) {
    // Without this the browser would submit the form itself and load a new page, losing what the
    // draft holds in memory.
    event.preventDefault();
    // The promise is dropped on purpose: the outcome arrives through `progress`, not through a
    // return value.
    void draft.submit();
  }
  return (
    <form id="applyForm" class="application-form" noValidate onSubmit={submit}>
      <div>
        <h2>{lang('Apply for this role', 'Omba kazi hii')}</h2>
        <p class="muted">{lang('Fields marked * are required.', 'Sehemu zenye alama ya * ni za lazima.')}</p>
      </div>
      {draft.lacksFiles && Object.values(draft.files.value).every((file) => !file) && (
        <Notice>
          {lang(
            'Your answers are still here. Please choose your files again.',
            'Majibu yako bado yapo. Tafadhali chagua mafaili yako tena.',
          )}
        </Notice>
      )}
      {banner && (
        <Notice id="formErr" tone="danger">
          {banner}
        </Notice>
      )}
      {draft.fields.map((field) => {
        // Problems, answers and files are all looked up by `fieldId`. A field without a problem
        // gives undefined here and so gets no error text.
        const problem = draft.problems.value[field.fieldId];
        return (
          <ApplicationField
            key={field.fieldId}
            field={translated(field)}
            answer={draft.answers.value[field.fieldId]}
            file={draft.files.value[field.fieldId]}
            error={problem && PROBLEM_TEXTS[problem]()}
            onAnswer={(value) => draft.answer(field, value)}
            onFile={(file) => draft.attach(field, file)}
          />
        );
      })}
      <Button
        id="submitBtn"
        type="submit"
        variant="primary"
        size="large"
        busy={draft.progress.value.step === 'sending'}
      >
        {lang('Submit application', 'Tuma maombi')}
      </Button>
    </form>
  );
}

export function ApplicationPanel({ draft, title }: { draft: ApplicationDraft; title: string }) {
  const panel = useRef<HTMLDivElement>(null);
  const progress = draft.progress.value;

  // Runs after the new state has been drawn, so the error marks are already in the page when it
  // searches for them. It depends on the progress value and not on the problems, so clearing an
  // error while typing does not move the reader.
  useEffect(() => {
    if (progress.step === 'filling' || progress.step === 'sending') return;
    const wrong = panel.current?.querySelector('.has-error');
    // `preventScroll` stops focusing from jumping to the field at once, which would spoil the
    // smooth scroll below.
    wrong?.querySelector<HTMLElement>('input, textarea, select, button')?.focus({ preventScroll: true });
    // The first wrong field wins. With none, as after `sent`, the view goes to the first alert or
    // status instead.
    const outcome = wrong ?? panel.current?.querySelector('[role=alert], [role=status]');
    outcome?.scrollIntoView({ behavior: 'smooth', block: 'center' });
  }, [progress]);

  const thanks = lang(
    `Thank you for applying for ${title}. The hiring team will be in touch.`,
    `Asante kwa kuomba kazi ya ${title}. Timu ya uajiri itawasiliana nawe.`,
  );
  return (
    <div ref={panel} id="applyPanel" class="job-panel careers-panel">
      {progress.step === 'sent' ? <Sent message={progress.message || thanks} /> : <ApplicationForm draft={draft} />}
    </div>
  );
}
