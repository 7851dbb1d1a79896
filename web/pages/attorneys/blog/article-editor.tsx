/*
 * Edits the body of an article in English or Swahili, as rich text or as HTML source, and brings
 * in pictures and AI text. The form holds both bodies, and `bodyKey` picks the one that the
 * visible editor is bound to. Uploads and AI requests take time, so `holdPlace` is called before
 * the request and returns the function that inserts the answer afterwards. A full AI draft takes
 * another path: `applyAiDraft` merges it into the form, guided by the values noted when the
 * request was made.
 */
import { signal, useSignal } from '@preact/signals';
import { ImagePlus, Sparkles } from 'lucide-preact';
import { useRef } from 'preact/hooks';
import { escapeHtml } from '#contract/escape-html.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { ActionButtons } from '#ui/actions/action-buttons.tsx';
import { Button } from '#ui/actions/button.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { ChooseFiles } from '#ui/form/files/choose-files.tsx';
import { ArticleField } from '#ui/form/rich-text/article-field.tsx';
import type { RichTextHandle } from '#ui/form/rich-text/rich-text-field.tsx';
import { TextAreaField } from '#ui/form/text-field.tsx';
import { SwitchField } from '#ui/form/tick-field.tsx';
import type { FormState } from '#ui/form/use-form.ts';
import { useDialog } from '#ui/overlay/open-dialog.tsx';
import { Row, Stack } from '#ui/screen/layout.tsx';
import { Segmented } from '#ui/screen/tabs.tsx';
import { firm } from '../firm-data.ts';
import { firmFailure } from '../firm-failures.ts';
import { PICTURE_TYPES, uploadAsset, whenOk } from '../website/site-data.ts';
import { applyAiDraft, type PostDraft } from './post-draft.ts';

/**
 * At module level, so the prompt is still there after the dialog has been closed and opened again.
 */
const aiPrompt = signal('');

/**
 * Derives the alternative text from the file name: `court-house__front.jpg` loses its last
 * extension, and each run of hyphens or underscores becomes one space, which gives `court house
 * front`.
 */
const altOf = ({ name }: File) =>
  name
    .replace(/\.[^.]*$/, '')
    .replaceAll(/[-_]+/g, ' ')
    .trim();

/** The body in either language, with pictures and the AI writer. */
export function ArticleEditor({ form, withAi }: { form: FormState<PostDraft>; withAi: boolean }) {
  const bodyKey = useSignal<'bodyHtml' | 'bodyHtmlSw'>('bodyHtml');
  const isSource = useSignal(false);
  const isAiOpen = useSignal(withAi);
  const visual = useRef<RichTextHandle>(null);
  const source = useRef<HTMLTextAreaElement>(null);
  const { isOpen } = useDialog();
  // It also serves as the `key` of both editors below, so a change of language mounts a new editor
  // instead of handing another text to the old one.
  const key = bodyKey.value;
  const body = form.fields[key];

  /** Answers how to insert what comes later in place of what is selected now. */
  function holdPlace() {
    // The HTML view holds no place in advance; there the selection is read when the text arrives.
    const insert = isSource.value ? undefined : visual.current?.holdPlace();
    return (html: string) => {
      if (insert?.(html)) return;
      // The text area's selection is used only if the language is still the one shown when the
      // place was held. Otherwise, or when no text area is mounted, both ends fall back to the
      // length of the body and the text is appended: with `<p>a</p>` start and end are 8.
      const { selectionStart: start = body.value.length, selectionEnd: end = start } =
        (bodyKey.value === key && source.current) || {};
      body.value = body.value.slice(0, start) + html + body.value.slice(end);
    };
  }

  function addPicture(file: File) {
    // Address and alternative text stand inside quoted attributes, where an unescaped quotation
    // mark would end the value early.
    const tagOf = (address: string) =>
      `<img src="${escapeHtml(address)}" alt="${escapeHtml(altOf(file))}" loading="lazy">`;
    // Must come before the upload starts, because the cursor can move while the file is on its
    // way.
    const insert = holdPlace();
    return runRequest({ request: () => whenOk(uploadAsset(file), (address) => insert(tagOf(address))) });
  }

  function write(mode: 'generate' | 'improve') {
    // The values as they were when the AI was asked. They are compared with the form again once
    // the answer is here.
    const asked = form.values;
    const { title, postId, status, category } = asked;
    const isImproving = mode === 'improve';
    // What was typed comes first, then the title. Improving has a last resort of its own, so only
    // generating can end in the warning below.
    const prompt = aiPrompt.value.trim() || title.trim() || (isImproving ? 'Improve this article' : '');
    if (!prompt) return toast(lang('Enter an AI prompt first', 'Andika maelekezo ya AI kwanza'), 'warning');
    // In rich text a selected passage is improved on its own. In the HTML view, or with nothing
    // selected, the whole body is sent instead and no place is held.
    const selected = isImproving && !isSource.value ? visual.current?.selectedHtml() : '';
    const replaceSelected = selected ? holdPlace() : undefined;
    let isLate = false;
    const existing = { existingTitle: title, existingHtml: selected || body.value, postId: postId || undefined };
    const order = {
      ...existing,
      prompt,
      mode,
      status,
      category,
      // The server would store the answer over what is typed here, and a passage over the whole article.
      save: false,
      generateCover: !isImproving,
    };
    return runRequest({
      request: () =>
        whenOk(firm.call('POST /attorneys/blog-posts/generate', { body: order }), ({ draft = {} }) => {
          isAiOpen.value = false;
          // An improved passage replaces only what was selected. Returning here keeps the rest of
          // the draft away from the form.
          if (replaceSelected && draft.bodyHtml) return replaceSelected(draft.bodyHtml);
          // `key` is still the language that was asked about, even if the other one is on screen
          // by now. `applyAiDraft` leaves a changed body alone, and `isLate` lets the message say
          // so.
          isLate = form.values[key] !== asked[key];
          // An improved text goes back to the language that it came from.
          const isSwahili = isImproving && key === 'bodyHtmlSw' && !draft.bodyHtmlSw;
          // In the Swahili case only the body is passed on, so other texts in the answer, such as
          // a title, do not reach the form.
          form.set(applyAiDraft(form.values, isSwahili ? { bodyHtmlSw: draft.bodyHtml } : draft, asked));
        }),
      success({ sandboxNote }) {
        // With the dialog closed there is no article on screen to report on.
        if (!isOpen()) return '';
        const outcome = isLate
          ? lang('You changed the article meanwhile, so it stays as it is', 'Umebadilisha makala, hivyo imebaki ilivyo')
          : lang('AI draft ready', 'Rasimu ya AI iko tayari');
        return dotted(outcome, sandboxNote);
      },
      failure: firmFailure(),
    });
  }

  const label = lang('Article', 'Makala');
  return (
    <Stack gap="small" class="article-editor">
      <Row justify="between">
        <Segmented
          label={lang('Language', 'Lugha')}
          value={key}
          onChange={(next) => (bodyKey.value = next)}
          options={[
            { value: 'bodyHtml', label: 'English' },
            { value: 'bodyHtmlSw', label: 'Kiswahili' },
          ]}
        />
        <Row>
          <SwitchField field={isSource} label="HTML" />
          <ChooseFiles accept={PICTURE_TYPES} onFiles={([file]) => file && addPicture(file)}>
            {(open) => (
              <Button size="small" icon={ImagePlus} onClick={open}>
                {lang('Image', 'Picha')}
              </Button>
            )}
          </ChooseFiles>
          <Button
            size="small"
            icon={Sparkles}
            aria-expanded={isAiOpen.value}
            onClick={() => void (isAiOpen.value = !isAiOpen.value)}
          >
            {lang('AI writer', 'Mwandishi wa AI')}
          </Button>
        </Row>
      </Row>
      {isAiOpen.value && (
        <>
          <TextAreaField rows={2} field={aiPrompt} label={lang('What should it be about?', 'Ihusu nini?')} />
          <ActionButtons
            actions={[
              { label: lang('Generate', 'Tengeneza'), run: () => write('generate') },
              { label: lang('Improve', 'Boresha'), run: () => write('improve') },
            ]}
          />
        </>
      )}
      {isSource.value ? (
        <TextAreaField key={key} rows={14} field={body} aria-label={label} inputRef={source} />
      ) : (
        <ArticleField key={key} field={body} aria-label={label} handle={visual} onPicture={addPicture} />
      )}
    </Stack>
  );
}
