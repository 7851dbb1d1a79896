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
import { Row, Stack } from '#ui/screen/layout.tsx';
import { Segmented } from '#ui/screen/tabs.tsx';
import { firm } from '../firm-data.ts';
import { firmFailure } from '../firm-failures.ts';
import { PICTURE_TYPES, uploadAsset, whenOk } from '../website/site-data.ts';
import { applyAiDraft, draftFromPost, type PostDraft } from './post-draft.ts';

const aiPrompt = signal('');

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
  const key = bodyKey.value;
  const body = form.fields[key];

  function insert(html: string) {
    const isOnScreen = bodyKey.value === key;
    if (isOnScreen && !isSource.value) return visual.current?.insert(html);
    const { selectionStart: start = body.value.length, selectionEnd: end = start } =
      (isOnScreen && source.current) || {};
    body.value = body.value.slice(0, start) + html + body.value.slice(end);
  }

  function addPicture(file: File) {
    const tagOf = (address: string) =>
      `<img src="${escapeHtml(address)}" alt="${escapeHtml(altOf(file))}" loading="lazy">`;
    return runRequest({ request: () => whenOk(uploadAsset(file), (address) => insert(tagOf(address))) });
  }

  function write(mode: 'generate' | 'improve') {
    const { title, postId, status, category } = form.values;
    const isImproving = mode === 'improve';
    const prompt = aiPrompt.value.trim() || title.trim() || (isImproving ? 'Improve this article' : '');
    if (!prompt) return toast(lang('Enter an AI prompt first', 'Andika maelekezo ya AI kwanza'), 'warning');
    const selected = isImproving && !isSource.value ? visual.current?.selectedHtml() : '';
    const existing = { existingTitle: title, existingHtml: selected || body.value, postId: postId || undefined };
    const order = {
      ...existing,
      prompt,
      mode,
      status,
      category,
      save: status === 'draft',
      generateCover: !isImproving,
    };
    return runRequest({
      request: () =>
        whenOk(firm.call('POST /attorneys/blog-posts/generate', { body: order }), ({ post, draft = {} }) => {
          isAiOpen.value = false;
          if (post) form.reset(draftFromPost(post));
          else if (selected && draft.bodyHtml) insert(draft.bodyHtml);
          // An improved text goes back to the language that it came from.
          else if (isImproving && key === 'bodyHtmlSw' && !draft.bodyHtmlSw)
            form.set({ bodyHtmlSw: draft.bodyHtml || body.value });
          else form.set(applyAiDraft(form.values, draft));
        }),
      success: ({ sandboxNote }) => dotted(lang('AI draft ready', 'Rasimu ya AI iko tayari'), sandboxNote),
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
