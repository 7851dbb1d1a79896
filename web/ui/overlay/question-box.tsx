import { useSignal } from '@preact/signals';
import type { TargetedEvent } from 'preact';
import { useLayoutEffect, useRef } from 'preact/hooks';
import { lang } from '#core/language.ts';
import { Button } from '../actions/button.tsx';
import { useUniqueId } from '../use-unique-id.ts';
import { trapTab } from './focus.ts';
import type { CloseDialog } from './open-dialog.tsx';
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

export interface Question extends QuestionOptions {
  kind: 'alert' | 'confirm' | 'prompt';
  message: string;
  defaultValue?: string;
}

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
  return {
    title: question.title ?? titles[question.kind],
    ok: question.okText ?? say('OK', 'Sawa'),
    cancel: question.cancelText ?? say('Cancel', 'Ghairi'),
  };
}

export function QuestionBox({ question, close }: { question: Question; close: CloseDialog<string> }) {
  const id = useUniqueId();
  const box = useRef<HTMLDivElement>(null);
  const text = useSignal(question.defaultValue ?? '');
  const words = wording(question);
  const isPrompt = question.kind === 'prompt';

  useLayoutEffect(() => {
    // Captured on the window, so that no shortcut or panel of the page sees these keys.
    function handleKey(event: KeyboardEvent) {
      const target = event.target instanceof Element ? event.target : null;
      const addsLine = target?.matches('textarea') && !event.ctrlKey && !event.metaKey;
      const isEnter = event.key === 'Enter' && !event.isComposing && !addsLine;
      if (isEnter || event.key === 'Escape' || event.key === 'Esc') {
        event.preventDefault();
        event.stopImmediatePropagation();
        // A held Enter that opened the question must not also answer it.
        if (event.repeat) return;
        close(isEnter && !target?.matches('.question-cancel') ? text.peek() : undefined);
      } else if (event.key === 'Tab' && box.current) {
        event.stopPropagation();
        trapTab(event, box.current);
      } else if (!box.current?.contains(target)) {
        event.stopPropagation();
      }
    }
    addEventListener('keydown', handleKey, true);
    return () => removeEventListener('keydown', handleKey, true);
  }, [close, text]);

  const field = {
    class: 'question-field',
    autofocus: true,
    value: text.value,
    placeholder: question.placeholder,
    'aria-labelledby': question.message ? `${id}-message` : `${id}-title`,
    onInput: (event: TargetedEvent<HTMLInputElement | HTMLTextAreaElement>) => {
      text.value = event.currentTarget.value;
    },
  };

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
        </div>
        <div class="dialog-footer">
          {question.kind !== 'alert' && (
            <Button class="question-cancel" onClick={() => close()}>
              {words.cancel}
            </Button>
          )}
          <Button
            variant={question.danger ? 'danger' : 'primary'}
            autofocus={!isPrompt}
            onClick={() => close(text.peek())}
          >
            {words.ok}
          </Button>
        </div>
      </div>
    </div>
  );
}
