/*
 * Draws the open conversation: the thread of questions and answers, the usage bar and the
 * composer. What it shows comes from the shared values of the panel state, and what the member
 * types or taps goes out through `sendTurn` or `sendText`. `Conversation` puts the parts together
 * and picks `describeQuestion` or `describeAnswer` by the role of each message. Suggested prompts
 * appear in the welcome and under the latest answer.
 */
import { Paperclip, Sparkles } from 'lucide-preact';
import { useEffect, useRef } from 'preact/hooks';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatNumber } from '#core/money.ts';
import { companyName, memberName } from '#core/session/session-store.ts';
import { formatAiResponse } from '#features/ai-answer/formatted-answer.tsx';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Badge } from '#ui/display/badge.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { Progress } from '#ui/feedback/progress.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { MessageComposer } from '#widgets/message-thread/message-composer.tsx';
import type { MessageLook } from '#widgets/message-thread/message-row.tsx';
import { MessageThread } from '#widgets/message-thread/message-thread.tsx';
import { TypingDots } from '#widgets/message-thread/typing-dots.tsx';
import { ActionCards } from './actions/action-cards.tsx';
import { ACCEPTED_ENDINGS, admitFile, MAX_FILE_SIZE } from './attachments.ts';
import { activeModule } from './host-page.ts';
import {
  attachments,
  DRAFT_NAME,
  earlyQuestion,
  messages,
  type PanelMessage,
  usage,
  waitingFor,
} from './panel-state.ts';
import { getModuleSuggestions, quickRepliesTo } from './texts/suggestions.ts';
import { sendText, sendTurn } from './turn.ts';
import { VoiceButton } from './voice-button.tsx';

/**
 * This sets only the scale of the bar; nothing here stops a conversation that goes past it.
 */
const TOKENS_OF_A_FULL_BAR = 100_000;

/**
 * Used for both the welcome and the quick replies. The prompt serves as the key and as the text
 * sent, so the prompts of one list must differ from each other.
 */
function promptButtons(prompts: string[]) {
  return prompts.map((prompt) => (
    <Button key={prompt} class="ai-mode-quick-reply" size="small" onClick={() => sendText(prompt)}>
      {prompt}
    </Button>
  ));
}

function Welcome() {
  // The greeting uses just the part of the name before the first space.
  const [name = ''] = memberName().split(' ');
  const company = companyName() || lang('your business', 'biashara yako');
  return (
    <EmptyState
      icon={Sparkles}
      tone="accent"
      title={lang(`How can I help, ${name}?`, `Nikusaidie nini, ${name}?`)}
      action={promptButtons(getModuleSuggestions(activeModule(), location.pathname))}
    >
      {lang(
        `Ask about ${company}, or tell me what to do. Nothing is changed until you approve it.`,
        `Uliza kuhusu ${company}, au niambie cha kufanya. Hakuna kinachobadilika hadi uidhinishe.`,
      )}
    </EmptyState>
  );
}

/**
 * A question may consist of files alone, in which case the paragraph is left out. The rename to
 * `files` avoids hiding the imported `attachments`, which holds the files still in the composer.
 */
function describeQuestion({ content, attachments: files }: PanelMessage): MessageLook {
  const body = (
    <>
      {content && <p class="message-text">{content}</p>}
      {files.map(({ name }) => (
        <Badge icon={Paperclip}>{name}</Badge>
      ))}
    </>
  );
  return { author: memberName(), own: true, body };
}

function describeAnswer(message: PanelMessage): MessageLook {
  const { content, error, toolCalls } = message;
  // The comparison is by identity, so only the last object in `messages` can get replies, and they
  // disappear from an answer once another message follows it. An answer with tool calls gets none,
  // as its cards stand there instead.
  const quickReplies = message === messages.value.at(-1) && toolCalls.length === 0 ? quickRepliesTo(content) : [];
  // An error takes the place of the text, but the cards of the calls are drawn in either case.
  return {
    author: 'Vexla AI',
    body: (
      <>
        {error ? <Notice tone="danger">{error}</Notice> : formatAiResponse(content)}
        <ActionCards calls={toolCalls} />
      </>
    ),
    footer: quickReplies.length > 0 && <Row>{promptButtons(quickReplies)}</Row>,
  };
}

function UsageBar() {
  const { inputTokens, outputTokens, costTzs } = usage.value;
  const total = inputTokens + outputTokens;
  // Before any tokens are counted there is nothing to measure, so the bar stays away.
  if (total === 0) return null;
  const [sent, received] = [formatNumber(inputTokens), formatNumber(outputTokens)];
  // The bar stops at full while the label keeps the real number: with 90,000 tokens in and 40,000
  // out, the label says 130,000 and the value is 100,000.
  return (
    <Progress
      label={lang(`${formatNumber(total)} tokens`, `Tokeni ${formatNumber(total)}`)}
      value={Math.min(total, TOKENS_OF_A_FULL_BAR)}
      max={TOKENS_OF_A_FULL_BAR}
      detail={dotted(
        lang(`${sent} in`, `${sent} zimetumwa`),
        lang(`${received} out`, `${received} zimerudi`),
        `TZS ${formatNumber(Math.round(costTzs))}`,
      )}
    />
  );
}

/**
 * Drawn only while `waitingFor` is set. Opening a session reads as loading, and any other wait as
 * thinking.
 */
function Waiting() {
  return (
    <span id="aiTyping">
      <TypingDots>{waitingFor.value === 'session' ? WORDS.loading() : lang('Thinking…', 'Inafikiri…')}</TypingDots>
    </span>
  );
}

/**
 * The early question is shown after the stored messages, and `flat` makes the empty array vanish
 * when there is none. While it waits, or an answer is due, the composer is busy; waiting for a
 * session alone does not make it so. The welcome is held back during any wait, so it does not
 * flash up before messages arrive.
 */
export function Conversation() {
  const input = useRef<HTMLTextAreaElement>(null);
  // The empty dependency list limits this to the first drawing, so later answers do not pull the
  // focus back to the input.
  useEffect(() => input.current?.focus(), []);
  return (
    <>
      <MessageThread
        fill
        messages={[messages.value, earlyQuestion.value ?? []].flat()}
        messageKey={({ id }) => id}
        describe={(message) => (message.role === 'user' ? describeQuestion(message) : describeAnswer(message))}
        empty={!waitingFor.value && <Welcome />}
        status={waitingFor.value && <Waiting />}
      />
      <div class="ai-mode-composer">
        <UsageBar />
        <MessageComposer
          placeholder={lang('Ask Vexla AI…', 'Uliza Vexla AI…')}
          name={DRAFT_NAME}
          inputRef={input}
          busy={waitingFor.value === 'answer' || earlyQuestion.value !== undefined}
          files={{
            accept: ACCEPTED_ENDINGS,
            multiple: true,
            maxBytes: MAX_FILE_SIZE,
            admit: admitFile,
            attached: attachments,
          }}
          tools={<VoiceButton />}
          onSend={sendTurn}
        />
      </div>
    </>
  );
}
