/*
 * Carries a question through one turn: it checks the session, counts the message, splits off the
 * page context, gets an answer, takes up the tool calls and saves both messages. The count is
 * shared by the company and limits its messages per day. Session summaries use the same split,
 * which keeps the page context out of titles.
 */
import type { AgentAttachment, SessionSummary, ToolCall } from '#contract/ai/agent-session.ts';
import { today } from '#contract/calendar-day.ts';
import { inWords } from '#contract/wording.ts';
import { answerChat, markdownTable, tokensIn } from '#server/outside/language-model.ts';
import type { TenantContext } from '#server/platform/context.ts';
import type { RouteCaller } from '#server/platform/http/call-route.ts';
import { say } from '#server/platform/language.ts';
import { refuse } from '#server/platform/refuse.ts';
import type { Stored } from '#server/platform/store/collection.ts';
import { defineCompanyValue } from '#server/platform/store/company-value.ts';
import { type AgentSession, agentSessions, ownSession } from './agent-sessions.ts';
import { takeUpCalls } from './tool-calls.ts';

const MESSAGES_A_DAY = 50;
const ROWS_IN_A_TEXT = 10;
const PAGE_CONTEXT = '[INTERNAL_FRONTEND_CONTEXT]';

const dailyCount = defineCompanyValue('ai-agent-daily-count', { day: '', used: 0 }, { inBackups: false });

/**
 * A count belongs to the day stored with it. On any other day it reads as 0, so nothing has to
 * reset it.
 */
export function dailyUsage(context: TenantContext) {
  const { day, used } = dailyCount.read(context);
  return { messagesUsed: day === today() ? used : 0, messagesLimit: MESSAGES_A_DAY };
}

function countMessage(context: TenantContext): void {
  const used = dailyUsage(context).messagesUsed + 1;
  // With 50 used, the next message would be number 51 and is refused before the count is written.
  if (used > MESSAGES_A_DAY) {
    refuse(429, 'daily_limit_reached', [
      `Your company has used its ${MESSAGES_A_DAY} AI messages for today.`,
      `Kampuni yako imemaliza ujumbe wake ${MESSAGES_A_DAY} wa AI wa leo.`,
    ]);
  }
  dailyCount.merge(context, { day: today(), used });
}

function splitContent(content = ''): { words: string; pageContext: string | undefined } {
  // Without the marker, pageContext is undefined, and that is how a turn tells that no page was
  // sent.
  const [words = '', pageContext] = content.split(PAGE_CONTEXT);
  return { words: words.trim(), pageContext };
}

/** For the chat's bot and the AI CPA, which draw no cards. */
function inText({ result, error }: ToolCall): string {
  if (!Array.isArray(result))
    return (
      error ??
      say(['Open this conversation in AI mode to go on.', 'Fungua mazungumzo haya kwenye Hali ya AI ili kuendelea.'])
    );
  const records: Record<string, string | number>[] = result.slice(0, ROWS_IN_A_TEXT);
  // Records can lack fields that were empty, so the columns are the union of all their fields and
  // the gaps become blanks.
  const fields = [...new Set(records.flatMap(Object.keys))];
  const rows = records.map((record) => fields.map((field) => record[field] ?? ''));
  return rows.length > 0 ? markdownTable(fields.map(inWords), rows) : say(['There are none.', 'Hakuna.']);
}

export function takeTurn(caller: RouteCaller, sessionId: string, content: string, files: AgentAttachment[]) {
  const { messages } = ownSession(caller, sessionId);
  // Comes after the ownership check, so a wrong session id uses up no message, and before the
  // answer, so nothing is asked beyond the limit.
  countMessage(caller);
  const { words, pageContext } = splitContent(content);
  // Each file name goes on its own line at the end, which is the form that the rule for attached
  // files matches.
  const question = [words, ...files.map(({ filename }) => filename)].join('\n');
  const answer = answerChat(caller, [...messages, { role: 'user', content: question, pageContext, files }]);
  const toolCalls = takeUpCalls(caller, answer);
  // With a page context the results stay out of the text; the caller still receives them in
  // toolCalls.
  const reply = [...(pageContext ? [] : toolCalls.map(inText)), answer.text].join('\n\n');

  // Only the name and type of a file are stored, so its data is available in this turn alone.
  const attachments = files.map(({ filename, mimeType }) => ({ filename, mimeType }));
  agentSessions.update(caller, sessionId, {
    messages: [...messages, { role: 'user', content, attachments }, { role: 'assistant', content: reply, toolCalls }],
  });
  return { reply, toolCalls, usage: { inputTokens: tokensIn(content), outputTokens: tokensIn(reply), costTzs: 0 } };
}

export function summaryOf({ sessionId, activeModule, createdAt, messages }: Stored<AgentSession>): SessionSummary {
  // Takes the first line, at most 120 characters; a session without messages gives an empty
  // string.
  const opening = (content?: string) =>
    splitContent(content)
      .words.replace(/\n[^]*/, '')
      .slice(0, 120);
  return {
    sessionId,
    activeModule,
    createdAt,
    title: opening(messages[0]?.content),
    lastMessagePreview: opening(messages.at(-1)?.content),
    messageCount: messages.length,
  };
}
