/*
 * Holds the ways to make and change a store page: a quick question for a title, a full edit form,
 * and a form that has AI write a whole page. The edit form can also ask the AI for text, which
 * only fills the content field and is stored when the form is submitted. The AI page form works
 * the other way round: it closes first, then the request runs and the server's answer is reported
 * in a toast. What was asked for is kept in module state, so a failed request can be tried again
 * without retyping.
 */
import { Sparkles } from 'lucide-preact';
import type { StorePage } from '#contract/ecommerce/records.ts';
import { lang } from '#core/language.ts';
import { failureText, succeed } from '#core/requests/request.ts';
import { askAndSend } from '#ui/actions/ask-and-send.ts';
import { Button } from '#ui/actions/button.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { editedRecord } from '#ui/form/edited-record.ts';
import type { Field } from '#ui/form/field.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { SwitchField } from '#ui/form/tick-field.tsx';
import { vxConfirm } from '#ui/overlay/questions.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { vocabulary } from '#ui/vocabulary.ts';
import { storeData } from '../store-data.ts';
import { failed, publicationLook, STORE_WORDS, withNote } from '../store-words.ts';

const pageTypes = vocabulary({
  about: ['About Us', 'Kutuhusu'],
  contact: ['Contact', 'Mawasiliano'],
  faq: ['FAQ', 'Maswali ya Kawaida'],
  shipping: ['Shipping', 'Usafirishaji'],
  returns: ['Returns', 'Kurudisha Bidhaa'],
  privacy: ['Privacy Policy', 'Sera ya Faragha'],
  terms: ['Terms and Conditions', 'Vigezo na Masharti'],
});

const pageCreated = (title: string) => lang('Page created: ', 'Ukurasa umeundwa: ') + title;

/**
 * Only the title is asked for. The new page starts with that title as its heading and a line of
 * filler text, to be replaced later in the edit form.
 */
export async function addPage(): Promise<void> {
  await askAndSend({
    question: lang('Page title (e.g. About Us):', 'Kichwa cha ukurasa (mf. Kutuhusu):'),
    request(title) {
      // The title is put inside HTML here, so its special characters are escaped. The ampersand
      // must go first: done second, it would also escape the ampersand that the less-than
      // replacement has just written.
      const heading = title.replaceAll('&', '&amp;').replaceAll('<', '&lt;');
      const content = `<h1>${heading}</h1><p>Edit this page content.</p>`;
      // The title is sent as typed, and only the copy inside the content is escaped.
      return storeData.call('POST /ecommerce/pages', { body: { title, content } });
    },
    success: (_page, title) => pageCreated(title),
    failure: failed(),
  });
}

/**
 * Writes the AI's text into the open form's field and saves nothing. It takes the field itself,
 * not its text, because it must read the field again after the wait and then set it.
 */
async function generateContent(title: string, content: Field<string>): Promise<void> {
  if (!title) return toast(lang('Enter a page title first', 'Weka kichwa cha ukurasa kwanza'), 'error');
  toast(lang(`AI generating content for "${title}"...`, `AI inaandika maudhui ya "${title}"...`), 'info');
  // Each run of spaces becomes one hyphen, so "About Us" is sent as "about-us". This page type
  // comes from the title and need not be one of the keys in pageTypes.
  const pageType = title.toLowerCase().replaceAll(/\s+/gu, '-');
  const prompt = `Generate professional HTML content for a page titled "${title}"`;
  // Kept from before the request, since the user can go on typing while the AI writes.
  const before = content.value;
  const result = await storeData.call('POST /ecommerce/generate-page', { body: { pageType, title, prompt } });
  const failure = lang('AI content generation failed', 'AI imeshindwa kuandika maudhui');
  if (!result.ok) return toast(failureText(result, failure), 'error');
  // A reply that succeeds but brings no text counts as a failure, so the field is not emptied.
  if (!result.data.content) return toast(failure, 'error');
  const question = lang(
    'Put the AI’s text in place of what you typed?',
    'Weka maandishi ya AI badala ya ulichoandika?',
  );
  // The question comes only when the text changed during the wait. Text that was already there
  // when the button was pressed is replaced without asking, and a "no" leaves the field as it is.
  if (content.value !== before && !(await vxConfirm(question))) return undefined;
  content.value = result.data.content;
  return toast(
    withNote(
      lang('AI content generated! Review and save.', 'AI imeandika maudhui! Kagua kisha uhifadhi.'),
      result.data,
    ),
  );
}

/**
 * Gives the form its starting values and is also handed to editedRecord, so both read a page by
 * the same rules. A page without a title shows its name, and a missing is_published counts as not
 * published.
 */
const valuesOf = (page: StorePage) => ({
  title: page.title || page.name || '',
  content: page.content ?? '',
  is_published: page.is_published === true,
});

export function editPage(page: StorePage) {
  return openFormDialog({
    title: lang('Edit Page', 'Hariri Ukurasa'),
    size: 'large',
    columns: 1,
    initial: valuesOf(page),
    record: editedRecord(() => storeData.rows('GET /ecommerce/pages', 'pages?'), 'page_id', page, valuesOf),
    submit: (body) => storeData.call('PUT /ecommerce/pages/:pageId', { params: { pageId: page.page_id }, body }),
    success: lang('Page saved', 'Ukurasa umehifadhiwa'),
    failure: lang('Failed to save page', 'Imeshindwa kuhifadhi ukurasa'),
    body: ({ fields }) => (
      <>
        <TextField field={fields.title} label={lang('Title', 'Kichwa')} />
        <TextAreaField field={fields.content} label={lang('Content (HTML)', 'Maudhui (HTML)')} rows={12} />
        <Row justify="between">
          <SwitchField field={fields.is_published} label={publicationLook(true).label} />
          <Button icon={Sparkles} onClick={() => generateContent(fields.title.value.trim(), fields.content)}>
            {lang('Write with AI', 'Andika kwa AI')}
          </Button>
        </Row>
      </>
    ),
  });
}

/** Answers whether the page was written. */
function generatePage(pageType: string, prompt: string): Promise<boolean> {
  toast(lang(`AI generating "${pageType}" page...`, `AI inaandika ukurasa wa "${pageType}"...`), 'info');
  return runRequest({
    // The caller has trimmed the prompt, so one of blanks only arrives empty and is sent as
    // undefined.
    request: () => storeData.call('POST /ecommerce/generate-page', { body: { pageType, prompt: prompt || undefined } }),
    success: (page) => withNote(pageCreated(page.title || pageType), page),
    failure: {
      opening: lang('AI page generation failed: ', 'AI imeshindwa kuandika ukurasa: '),
      fallback: STORE_WORDS.error(),
    },
  });
}

/**
 * The form's opening state, and what it returns to after a page has been written.
 */
const USUAL_WISH = { pageType: 'about', prompt: '' };
/** The next dialog opens on what was asked for in vain. */
let wish = USUAL_WISH;

/** The dialog closes at once, and the page arrives in the list when it has been written. */
export async function askForAiPage(): Promise<void> {
  const asked = await openFormDialog({
    title: lang('AI Page', 'Ukurasa wa AI'),
    size: 'small',
    submitLabel: lang('Generate', 'Andika'),
    initial: wish,
    // Nothing is sent from inside the form. The values are handed straight back as a success, and
    // the slow request starts only after the dialog has answered.
    submit: (values) => succeed(values),
    body: ({ fields }) => (
      <>
        <SelectField<string>
          field={fields.pageType}
          label={lang('Page type', 'Aina ya ukurasa')}
          options={pageTypes.options()}
        />
        <TextAreaField field={fields.prompt} label={lang('Instructions (optional)', 'Maelekezo (si lazima)')} />
      </>
    ),
  });
  // If an "faq" page with instructions fails, the next dialog opens on "faq" with the same
  // instructions; if it succeeds, the next one opens on "about" with none. A dialog closed without
  // submitting leaves the wish untouched.
  if (asked) wish = (await generatePage(asked.pageType, asked.prompt.trim())) ? USUAL_WISH : asked;
}
