/*
 * Draws the chat column of the assistant and lets other parts of the page put a question to it. A
 * question passed to ask goes through sendMessage, which replaces the value of the conversation
 * signal; ChatBox reads that signal and draws the turns, the waiting line and the failure from it.
 * The composer calls sendMessage itself, but shares its draft name with ask, so that a question
 * handed back by ask appears where the user types.
 */
import { Bot } from 'lucide-preact';
import { textDraft } from '#core/drafts/text-draft.ts';
import { lang } from '#core/language.ts';
import { memberName } from '#core/session/session-store.ts';
import { formatAiResponse } from '#features/ai-answer/formatted-answer.tsx';
import { Button } from '#ui/actions/button.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { Spinner } from '#ui/feedback/spinner.tsx';
import { MessageComposer } from '#widgets/message-thread/message-composer.tsx';
import type { MessageLook } from '#widgets/message-thread/message-row.tsx';
import { MessageThread } from '#widgets/message-thread/message-thread.tsx';
import { conversation, sendMessage, type Turn } from './conversation.ts';
import { renderAiQueryDescriptor } from './query-descriptor.tsx';

const DRAFT_NAME = 'ai-cpa';

/** A question that gets no answer goes back into the box. */
export async function ask(question: string): Promise<void> {
  // Blank questions, and questions asked during a wait, are dropped without a message. A second
  // click on an example therefore cannot start another request while the first is under way.
  if (!question.trim() || conversation.value.waitingFor) return;
  // The assignment fills only an empty draft. If the user has typed something else in the
  // meantime, that text stays and the unanswered question is not put back.
  if (!(await sendMessage(question.trim()))) textDraft(DRAFT_NAME).text.value ||= question;
}

function Examples() {
  const questions = [
    lang('What is my current accounts receivable balance?', 'Wateja wanadaiwa kiasi gani kwa sasa?'),
    lang('Show my top 5 overdue customers', 'Onyesha wateja 5 waliochelewa zaidi kulipa'),
    lang('Summarize my P&L for this month', 'Nipe muhtasari wa faida na hasara ya mwezi huu'),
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

function describeTurn(turn: Turn): MessageLook {
  // An empty content counts as missing, so reply is tried next. An assistant turn with neither is
  // drawn from its descriptor, which may be undefined too.
  const text = turn.content || turn.reply;
  if (turn.role === 'user') return { author: memberName(), own: true, body: text };
  return { author: 'AI CPA', body: text ? formatAiResponse(text) : renderAiQueryDescriptor(turn.descriptor) };
}

export function ChatBox() {
  const { turns, waitingFor, failure } = conversation.value;
  const waiting =
    waitingFor === 'session' ? lang('Loading session...', 'Inapakia mazungumzo...') : lang('Thinking…', 'Inafikiri…');

  // The position can serve as key because turns are only added at the end, taken back from the end
  // or replaced as a whole. The examples also depend on waitingFor, since the list is empty while
  // a session is being loaded.
  return (
    <>
      <MessageThread
        id="chat-box"
        messages={turns}
        messageKey={(_turn, index) => String(index)}
        describe={describeTurn}
        empty={!waitingFor && <Examples />}
        status={
          waitingFor && (
            <>
              <Spinner /> {waiting}
            </>
          )
        }
      />
      {failure && <Notice tone="danger">{failure}</Notice>}
      <MessageComposer
        placeholder={lang(
          'Ask about financials, compliance, audit preparation…',
          'Uliza kuhusu fedha, uzingatiaji, maandalizi ya ukaguzi…',
        )}
        name={DRAFT_NAME}
        busy={waitingFor !== undefined}
        onSend={sendMessage}
      />
    </>
  );
}
