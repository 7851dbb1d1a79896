/*
 * Holds the one conversation on show and the requests that change it, together with the lists and
 * figures drawn around the chat. Sending, resuming and deleting may overlap, so the first two mark
 * their start with wait and put their outcome in place through the function it returns, which does
 * nothing once another state has taken over. A session is made only when the first question needs
 * one, and its id then travels in the conversation state. After an answer, the session list and
 * the usage figures are invalidated.
 */
import { signal } from '@preact/signals';
import type { AgentMessage, QueryDescriptor } from '#contract/ai/agent-session.ts';
import { lang } from '#core/language.ts';
import { failureText, isNetworkFailure, mapResult, succeed, type Result } from '#core/requests/request.ts';
import { createResource } from '#core/requests/resource.ts';
import { askOnce } from '#core/saves/save.ts';
import { companyData } from '#core/session/company-data.ts';
import { actor, tenantId } from '#core/session/session-store.ts';
import { EVERY_BRANCH } from '#features/branch-select.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { toast } from '#ui/feedback/toast.tsx';

const SESSIONS_LISTED = 10;

export interface Turn extends AgentMessage {
  descriptor?: QueryDescriptor;
}

/**
 * A state is replaced as a whole object and not changed in place, because wait recognises its own
 * state by identity. Changing a field of the current object would defeat that check.
 */
interface Conversation {
  /** Absent until the first question has made a session. */
  sessionId?: string;
  turns: Turn[];
  /**
   * Set by wait and absent from the states that end it. While it is set, ask refuses questions and
   * the composer is busy.
   */
  waitingFor?: 'answer' | 'session';
  failure?: string;
}

type AnswerReply = QueryDescriptor & { reply?: string; content?: string };

export const conversation = signal<Conversation>({ turns: [] });

export const usage = companyData.resource('GET /ai-cpa/usage');
export const limits = companyData.resource('GET /ai-cpa/limits');

/**
 * Takes the first ten sessions in the order received, without sorting them. An entry with an empty
 * or missing sessionId is known by its id instead.
 */
export const history = createResource(async () =>
  mapResult(await companyData.rows('GET /ai-cpa/sessions', 'sessions?'), (sessions) =>
    sessions
      .slice(0, SESSIONS_LISTED)
      .map(({ sessionId, id = '', createdAt }) => ({ sessionId: sessionId || id, createdAt })),
  ),
);

export const templates = createResource(async () =>
  mapResult(await companyData.rows('GET /ai-cpa/templates', 'templates?', { bare: true }), (all) =>
    all.map((template) => {
      // A template of { id: 'vat' } gets 'vat' as its key and, having no name, as its title too.
      // One without key or id falls back to the general 'query-to-report'.
      const operationKey = template.operationKey || template.id || 'query-to-report';
      return {
        operationKey,
        displayName: template.displayName || template.name || operationKey,
        description: template.description,
      };
    }),
  ),
);

/** The session in use, else a new one. A reply without an id is no session: the next question asks again. */
async function cpaEnsureSession(sessionId: string | undefined): Promise<Result<{ sessionId: string }>> {
  if (sessionId) return succeed({ sessionId });
  const { userId = '', roles = [], permissions = [] } = actor.value ?? {};
  const body = { activeModule: 'ai-cpa', userId, userRoles: roles, userPermissions: permissions };
  const result = await askOnce(() => companyData.call('POST /ai-agent/sessions', { body }));
  // A reply that succeeded but names no session is turned into a failure below, so that
  // sendMessage needs only one path for giving up.
  if (!result.ok || result.data.sessionId) return result;
  return { ok: false, status: result.status, data: { error: 'incomplete_reply' } };
}

function answerTurn(reply: AnswerReply): Turn {
  // An empty safeApiCalls list is truthy and still makes the reply a descriptor. With { reply: '',
  // safeApiCalls: [] } the content is '', so the chat row falls through to the descriptor and its
  // default texts.
  const isDescriptor = reply.aiReply || reply.parsedIntent || reply.suggestedOperation || reply.safeApiCalls;
  return { role: 'assistant', content: reply.reply ?? reply.content, descriptor: isDescriptor ? reply : undefined };
}

/**
 * Shows a state of waiting, and gives the function that ends it. That answers false, and shows nothing, when another
 * conversation has been opened since.
 */
function wait(waiting: Conversation) {
  conversation.value = waiting;
  return (next: Conversation): boolean => {
    // Compares the object itself, not its fields: two waits on the same session are still two
    // different states, and only the latest may be ended.
    const isShown = conversation.value === waiting;
    if (isShown) conversation.value = next;
    return isShown;
  };
}

/** False when the question got no answer, so that the caller can give it back to the user. */
export async function sendMessage(content: string): Promise<boolean> {
  const before = conversation.value;
  const asked = [...before.turns, { role: 'user', content }];
  // The question is shown at once, before a session exists. The earlier failure disappears because
  // the new state is built without it.
  const finish = wait({ sessionId: before.sessionId, turns: asked, waitingFor: 'answer' });

  const session = await cpaEnsureSession(before.sessionId);
  const sessionId = session.ok ? session.data.sessionId : undefined;
  const answer = session.ok
    ? await askOnce(() =>
        companyData.call('POST /ai-agent/sessions/:sessionId/messages', {
          params: session.data,
          query: { tenantId: tenantId() },
          body: { content },
          headers: EVERY_BRANCH,
        }),
      )
    : session;
  // The unanswered question leaves the list, but a session made for it is kept for the next
  // attempt. The result is negated on purpose: if this conversation is still shown, finish gives
  // true and the caller gets false, so it can restore the question. If the user has moved on, the
  // caller gets true and leaves the new conversation's draft alone.
  if (!answer.ok) return !finish({ sessionId, turns: before.turns, failure: failureText(answer) });
  finish({ sessionId, turns: [...asked, answerTurn(answer.data)] });
  history.invalidate();
  usage.invalidate();
  return true;
}

export async function cpaResumeSession(sessionId: string): Promise<void> {
  const before = conversation.value;
  const finish = wait({ sessionId, turns: [], waitingFor: 'session' });
  const result = await companyData.call('GET /ai-agent/sessions/:sessionId', { params: { sessionId } });
  if (!result.ok) {
    // Goes back to the former turns, but not to a former waitingFor: an answer still under way
    // then belongs to a replaced state, so its finish could no longer end the wait.
    finish({ sessionId: before.sessionId, turns: before.turns });
    return toast(
      `${lang('Failed to resume session', 'Imeshindwa kuendeleza mazungumzo')}: ${failureText(result)}`,
      'error',
    );
  }
  const { messages = [] } = result.data;
  finish({ sessionId, turns: messages });
  toast(
    messages.length > 0
      ? lang('Session resumed', 'Mazungumzo yameendelezwa')
      : lang('Session resumed — start chatting', 'Mazungumzo yameendelezwa — anza kuandika'),
  );
}

export async function cpaDeleteSession(sessionId: string): Promise<void> {
  const deleted = await runRequest({
    confirm: { message: lang('Delete this chat session?', 'Futa mazungumzo haya?'), danger: true },
    request: () => companyData.call('DELETE /ai-agent/sessions/:sessionId', { params: { sessionId } }),
    success: lang('Session deleted', 'Mazungumzo yamefutwa'),
    failure: (failure) =>
      isNetworkFailure(failure)
        ? lang('Network error', 'Hitilafu ya mtandao')
        : lang('Failed to delete session', 'Imeshindwa kufuta mazungumzo'),
    reload: history,
  });
  // Read after the request, so a session opened in the meantime is judged correctly. Replacing the
  // state also makes a pending answer for the deleted session go unshown.
  if (deleted && conversation.value.sessionId === sessionId) conversation.value = { turns: [] };
}
