import { batch, type Signal, useSignal } from '@preact/signals';
import { Paperclip, Send } from 'lucide-preact';
import type { ComponentChildren, Ref } from 'preact';
import { useEffect, useMemo } from 'preact/hooks';
import { joinTexts, textDraft } from '#core/drafts/text-draft.ts';
import { formatFileSize } from '#core/files/file-size.ts';
import { lang } from '#core/language.ts';
import { Button, IconButton } from '#ui/actions/button.tsx';
import { useSingleRun } from '#ui/actions/use-single-run.ts';
import { WORDS } from '#ui/common-words.ts';
import { Badge } from '#ui/display/badge.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { ChooseFiles } from '#ui/form/files/choose-files.tsx';
import { TextAreaField } from '#ui/form/text-field.tsx';
import { usePageGuard } from '#ui/overlay/page-guard.ts';
import { Row } from '#ui/screen/layout.tsx';
import './message-composer.css';

interface FileRules {
  accept?: string;
  multiple?: boolean;
  /** Cells copied from a spreadsheet come with a picture of themselves. With this, their text is pasted. */
  textWins?: boolean;
  maxBytes: number;
  tooLarge?: (file: File) => string;
  /** Sees each file first. It answers the file to attach, or says why it will not do and answers nothing. */
  admit?: (file: File) => File | undefined;
  /** For files that outlive the composer. Whoever holds them also asks before the page goes. */
  attached?: Signal<File[]>;
}

interface MessageComposerProps {
  id?: string;
  placeholder: string;
  /** Answers whether the message went, and says why not. One that did not go comes back into the box. */
  onSend: (text: string, files: File[]) => Promise<boolean> | boolean;
  /** Names the conversation, so that what is being written outlives the page: `textDraft(name)` holds it. */
  name?: string;
  /** For a text that goes with the page, but outlives the composer or is written into by others. */
  draft?: Signal<string>;
  /** Lets files be chosen or pasted. */
  files?: FileRules;
  maxLength?: number;
  /** In place of "Send". */
  sendLabel?: string;
  /** Where it is given, a new message need not wait for the last `onSend`, as after a change of conversation. */
  busy?: boolean;
  disabled?: boolean;
  /** Buttons beside Send. */
  tools?: ComponentChildren;
  inputRef?: Ref<HTMLTextAreaElement>;
  /** Sees each key first; after `preventDefault`, Enter does not send. */
  onKeyDown?: (event: KeyboardEvent) => void;
}

function withinLimit(file: File, { maxBytes, tooLarge }: FileRules): boolean {
  if (file.size <= maxBytes) return true;
  const limit = formatFileSize(maxBytes);
  toast(tooLarge?.(file) ?? lang(`${file.name} is larger than ${limit}.`, `${file.name} linazidi ${limit}.`), 'error');
  return false;
}

function FileChip({ file, onRemove }: { file: File; onRemove: () => unknown }) {
  const isPicture = /^image\/(png|jpeg|gif|webp)$/.test(file.type);
  const thumbnail = useMemo(() => (isPicture ? URL.createObjectURL(file) : ''), [file, isPicture]);
  useEffect(() => () => URL.revokeObjectURL(thumbnail), [thumbnail]);
  return (
    <Badge icon={isPicture ? undefined : Paperclip} onRemove={onRemove}>
      {isPicture && <img src={thumbnail} alt="" />}
      {file.name}
    </Badge>
  );
}

/** Enter sends, and Shift with Enter makes a new line. */
export function MessageComposer(props: MessageComposerProps) {
  const { placeholder, files: rules, disabled } = props;
  const ownDraft = useSignal('');
  const kept = props.name ? textDraft(props.name) : undefined;
  const draft = kept?.text ?? props.draft ?? ownDraft;
  const ownFiles = useSignal<File[]>([]);
  const attached = rules?.attached ?? ownFiles;
  const isEmpty = !draft.value.trim() && attached.value.length === 0;
  const { running, run } = useSingleRun();
  usePageGuard(() => ownFiles.peek().length > 0);

  async function send() {
    const [text, files] = [draft.value.trim(), attached.value];
    if (props.busy || (!text && files.length === 0)) return;
    const release = batch(() => {
      draft.value = '';
      attached.value = [];
      return kept?.hold(text);
    });
    const isSent = await props.onSend(text, files);
    batch(() => {
      release?.();
      if (isSent) return;
      draft.value = joinTexts([text, draft.value]);
      attached.value = [...files, ...attached.value];
    });
  }

  function submit() {
    if (props.busy === undefined) return run(send);
    void send();
    return undefined;
  }

  function attach(files: File[]) {
    if (!rules) return;
    const { admit = (file: File) => file } = rules;
    const fitting = files.flatMap((file) => admit(file) ?? []).filter((file) => withinLimit(file, rules));
    attached.value = [...attached.value, ...fitting].slice(rules.multiple ? 0 : -1);
  }

  function handlePaste(event: ClipboardEvent) {
    const files = [...(event.clipboardData?.files ?? [])];
    if (!rules || files.length === 0 || (rules.textWins && event.clipboardData?.getData('text/plain'))) return;
    event.preventDefault();
    attach(files);
  }

  function handleKey(event: KeyboardEvent) {
    props.onKeyDown?.(event);
    if (event.defaultPrevented || event.key !== 'Enter' || event.shiftKey || event.isComposing) return;
    event.preventDefault();
    void submit();
  }

  return (
    <div class="message-composer" onPaste={handlePaste}>
      {attached.value.length > 0 && (
        <Row class="message-composer-files">
          {attached.value.map((file) => (
            <FileChip file={file} onRemove={() => (attached.value = attached.value.filter((kept) => kept !== file))} />
          ))}
        </Row>
      )}
      <TextAreaField
        id={props.id}
        aria-label={placeholder}
        placeholder={placeholder}
        rows={2}
        wide={false}
        field={draft}
        maxLength={props.maxLength}
        disabled={disabled}
        inputRef={props.inputRef}
        onKeyDown={handleKey}
      />
      <Row gap="tight" wrap={false}>
        {props.tools}
        {rules && (
          <ChooseFiles accept={rules.accept} multiple={rules.multiple} onFiles={attach}>
            {(open) => (
              <IconButton
                icon={Paperclip}
                label={lang('Attach file', 'Ambatisha faili')}
                disabled={disabled}
                onClick={open}
              />
            )}
          </ChooseFiles>
        )}
        <Button icon={Send} busy={props.busy ?? running} disabled={disabled || isEmpty} onClick={submit}>
          {props.sendLabel ?? WORDS.send()}
        </Button>
      </Row>
    </div>
  );
}
