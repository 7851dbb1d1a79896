/*
 * Draws an alert, confirm or prompt and turns a click or a key press into its outcome. The buttons
 * and the window's key listener both end in `settle`, which closes the dialog itself or hands the
 * answer to `work`, whose callback closes it later. While `work` is busy, `settle` and the close
 * guard refuse, so the box stays with its text. Agreement gives the text even for an alert or
 * confirm, where it is the default value or an empty string.
 */
import { useSignal, type ReadonlySignal } from '@preact/signals';
import type { TargetedEvent } from 'preact';
import { useLayoutEffect, useRef } from 'preact/hooks';
import { lang } from '#core/language.ts';
import { Button } from '../actions/button.tsx';
import { useUniqueId } from '../use-unique-id.ts';
import { trapTab } from './focus.ts';
import { useCloseGuard, type CloseDialog } from './open-dialog.tsx';
import { usePageGuard } from './page-guard.ts';
import './dialog.css';
import './question-box.css';

export interface QuestionOptions {
  title?: string;
  okText?: string;
  cancelText?: string;
  danger?: boolean;
  /** Forces the language of the default title and button words. */
  lang?: 'en' | 'sw';
  multiline?: boolean;
  placeholder?: string;
}

/** What an answer sets off. The question stays open, with what was typed, until it has succeeded. */
export interface AnswerWork {
  busy: ReadonlySignal<boolean>;
  /** Why the last try failed. */
  message: ReadonlySignal<string>;
  /**
   * Has to call `close` once it succeeds, since an agreed answer does not close the question by
   * itself here.
   */
  start: (answer: string, close: () => void) => void;
}

export interface Question extends QuestionOptions {
  kind: 'alert' | 'confirm' | 'prompt';
  message: string;
  defaultValue?: string;
  work?: AnswerWork;
  /** What the second button answers, where that is a choice of its own. Escape answers nothing. */
  otherwise?: string;
}

/** Beside "Cancel this order?", a button "Cancel" could mean either answer. */
const ASKS_TO_CANCEL = /^(cancel|ghairi)\b/i;

function wording(question: Question) {
  const say = (english: string, swahili: string) => {
    if (question.lang === 'en') return english;
    return question.lang === 'sw' ? swahili : lang(english, swahili);
  };
  const titles = {
    alert: say('Notice', 'Taarifa'),
    confirm: say('Please confirm', 'Tafadhali thibitisha'),
    prompt: say('Enter a value', 'Weka taarifa'),
  };
  // Only the start of a given title or message counts: "Cancel this order?" gets "No", while
  // "Really cancel?" keeps "Cancel".
  const asksToCancel = [question.title, question.message].some((text) => text && ASKS_TO_CANCEL.test(text));
  return {
    title: question.title ?? titles[question.kind],
    ok: question.okText ?? say('OK', 'Sawa'),
    cancel: question.cancelText ?? (asksToCancel ? say('No', 'Hapana') : say('Cancel', 'Ghairi')),
  };
}

export function QuestionBox({ question, close }: { question: Question; close: CloseDialog<string> }) {
  const id = useUniqueId();
  const box = useRef<HTMLDivElement>(null);
  const text = useSignal(question.defaultValue ?? '');
  const words = wording(question);
  const isPrompt = question.kind === 'prompt';
  const { work } = question;
  const isBusy = work?.busy.value ?? false;
  const failure = work?.message.value;
  // Covers dismissals that come through the dialog's own controls and so bypass `settle`.
  useCloseGuard(() => !work?.busy.peek());
  // Text equal to the default is no unsaved work, even after it was changed and typed back.
  usePageGuard(() => text.peek() !== (question.defaultValue ?? ''));

  // OK on an empty prompt gives an empty string and Escape gives undefined, so callers must not
  // treat the two alike.
  function settle(isAgreed: boolean, isEscape = false) {
    if (work?.busy.peek()) return;
    const answer = text.peek();
    if (isAgreed && work) work.start(answer, () => close(answer));
    else if (isAgreed) close(answer);
    else close(isEscape ? undefined : question.otherwise);
  }
  // The key listener is attached once; without this ref it would keep calling the `settle` of the
  // first render.
  const latestSettle = useRef(settle);
  latestSettle.current = settle;

  useLayoutEffect(() => {
    // Captured on the window, so that no shortcut or panel of the page sees these keys.
    function handleKey(event: KeyboardEvent) {
      const target = event.target instanceof Element ? event.target : null;
      // In a textarea plain Enter starts a new line, and Ctrl+Enter or Cmd+Enter agrees.
      const addsLine = target?.matches('textarea') && !event.ctrlKey && !event.metaKey;
      const isEnter = event.key === 'Enter' && !event.isComposing && !addsLine;
      if (isEnter || event.key === 'Escape' || event.key === 'Esc') {
        // Otherwise Enter on a focused button would click it as well and settle twice.
        event.preventDefault();
        event.stopImmediatePropagation();
        // A held Enter that opened the question must not also answer it.
        if (event.repeat) return;
        // Enter on the cancel button counts as pressing it and gives `otherwise`; Enter elsewhere
        // agrees.
        latestSettle.current(isEnter && !target?.matches('.question-cancel'), !isEnter);
      } else if (event.key === 'Tab' && box.current) {
        // Stopped here so that the overlay stack's listener on the document does not handle the
        // same Tab again.
        event.stopPropagation();
        trapTab(event, box.current);
      } else if (!box.current?.contains(target)) {
        // Keys pressed inside the box pass on as usual; those from outside it go no further.
        event.stopPropagation();
      }
    }
    addEventListener('keydown', handleKey, true);
    return () => removeEventListener('keydown', handleKey, true);
  }, []);

  // Read-only instead of disabled while busy, so that the field keeps its focus.
  const field = {
    class: 'question-field',
    autofocus: true,
    value: text.value,
    placeholder: question.placeholder,
    readOnly: isBusy,
    'aria-labelledby': question.message ? `${id}-message` : `${id}-title`,
    onInput: (event: TargetedEvent<HTMLInputElement | HTMLTextAreaElement>) => {
      text.value = event.currentTarget.value;
    },
  };

  // The backdrop has no click handler, so a click outside answers nothing. Focus starts in the
  // field of a prompt, else on the OK button.
  return (
    <div class="dialog-frame dialog-centre">
      <div class="dialog-backdrop" />
      <div
        ref={box}
        class="dialog dialog-small"
        role="alertdialog"
        aria-modal="true"
        aria-labelledby={`${id}-title`}
        aria-describedby={`${id}-message`}
        tabIndex={-1}
      >
        <div class="dialog-body question-body">
          <h2 id={`${id}-title`}>{words.title}</h2>
          <p id={`${id}-message`} class="question-message">
            {question.message}
          </p>
          {isPrompt && question.multiline && <textarea rows={4} {...field} />}
          {isPrompt && !question.multiline && <input type="text" {...field} />}
          {failure && (
            <p class="question-failure" role="alert">
              {failure}
            </p>
          )}
        </div>
        <div class="dialog-footer">
          {question.kind !== 'alert' && (
            <Button class="question-cancel" disabled={isBusy} onClick={() => settle(false)}>
              {words.cancel}
            </Button>
          )}
          <Button
            variant={question.danger ? 'danger' : 'primary'}
            autofocus={!isPrompt}
            busy={isBusy}
            onClick={() => settle(true)}
          >
            {words.ok}
          </Button>
        </div>
      </div>
    </div>
  );
}
