import { signal } from '@preact/signals';
import { Bot, Send } from 'lucide-preact';
import { useLayoutEffect, useRef } from 'preact/hooks';
import { lang } from '#core/language.ts';
import { memberName } from '#core/session/session-store.ts';
import { Avatar } from '#ui/avatar.tsx';
import { Button } from '#ui/button.tsx';
import { classNames } from '#ui/class-names.ts';
import { EmptyState } from '#ui/empty-state.tsx';
import { TextAreaField } from '#ui/form/text-field.tsx';
import { Notice } from '#ui/notice.tsx';
import { Spinner } from '#ui/spinner.tsx';
import { conversation, sendMessage, type Turn } from './conversation.ts';
import { formatAiResponse, renderAiQueryDescriptor } from './formatted-answer.tsx';
import './chat-box.css';

const draft = signal('');

/** A question that gets no answer goes back into the box. */
export async function ask(question: string): Promise<void> {
  if (!question.trim() || conversation.value.waitingFor) return;
  if (draft.value === question) draft.value = '';
  if (!(await sendMessage(question.trim()))) draft.value ||= question;
}

function Examples() {
  const questions = [
    lang('What is my current accounts receivable balance?', 'Wateja wanadaiwa kiasi gani kwa sasa?'),
    lang('Show my top 5 overdue customers', 'Onyesha wateja 5 waliochelewa zaidi kulipa'),
    lang('Summarize my P&L for this month', 'Fupisha faida na hasara ya mwezi huu'),
    lang('Am I compliant with TRA requirements?', 'Je, ninatimiza masharti ya TRA?'),
  ];
  return (
    <EmptyState
      compact
      icon={Bot}
      tone="accent"
      title={lang('AI CPA Assistant', 'Msaidizi wa AI CPA')}
      action={questions.map((question) => (
        <Button size="small" onClick={() => ask(question)}>
          {question}
        </Button>
      ))}
    >
      {lang(
        'Ask anything about your finances, taxes, or compliance.',
        'Uliza chochote kuhusu fedha, kodi au uzingatiaji wa sheria.',
      )}
    </EmptyState>
  );
}

function TurnRow({ turn }: { turn: Turn }) {
  const isOwn = turn.role === 'user';
  const text = turn.content || turn.reply;
  const answer = () => (text ? formatAiResponse(text) : renderAiQueryDescriptor(turn.descriptor));
  return (
    <div class={classNames('cpa-turn', isOwn && 'cpa-turn-own')}>
      <Avatar name={isOwn ? memberName() : 'A I'} />
      <div class="cpa-bubble">{isOwn ? text : answer()}</div>
    </div>
  );
}

function sendOnEnter(event: KeyboardEvent) {
  if (event.key !== 'Enter' || event.shiftKey || event.isComposing) return;
  event.preventDefault();
  void ask(draft.value);
}

function Composer({ isWaiting }: { isWaiting: boolean }) {
  const placeholder = lang(
    'Ask about financials, compliance, audit preparation…',
    'Uliza kuhusu fedha, uzingatiaji, maandalizi ya ukaguzi…',
  );
  return (
    <div class="cpa-composer">
      <TextAreaField
        aria-label={placeholder}
        placeholder={placeholder}
        rows={2}
        field={draft}
        onKeyDown={sendOnEnter}
      />
      <Button icon={Send} busy={isWaiting} onClick={() => ask(draft.value)}>
        {lang('Send', 'Tuma')}
      </Button>
    </div>
  );
}

export function ChatBox() {
  const { turns, waitingFor, failure } = conversation.value;
  const box = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    if (turns.length > 0) box.current?.scrollTo(0, box.current.scrollHeight);
  }, [turns]);

  return (
    <>
      <div
        ref={box}
        id="chat-box"
        class="cpa-chat"
        role="log"
        aria-label={lang('Conversation', 'Mazungumzo')}
        tabIndex={0}
      >
        {turns.length === 0 && !waitingFor && <Examples />}
        {turns.map((turn) => (
          <TurnRow turn={turn} />
        ))}
        {waitingFor && (
          <p class="muted">
            <Spinner />{' '}
            {waitingFor === 'session'
              ? lang('Loading session...', 'Inapakia mazungumzo...')
              : lang('Thinking…', 'Inafikiri…')}
          </p>
        )}
      </div>
      {failure && <Notice tone="danger">{failure}</Notice>}
      <Composer isWaiting={waitingFor !== undefined} />
    </>
  );
}
