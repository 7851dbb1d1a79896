import type { AgentAttachment } from '#contract/ai/agent-session.ts';
import { type Failure, isNetworkFailure, type Result } from '#core/requests/request.ts';
import { companyData, companyInQuery } from '#core/session/company-data.ts';
import { actor, tenantId } from '#core/session/session-store.ts';
import { writeForTab } from '#core/storage/storage.ts';
import { pause } from '#core/time/pause.ts';
import { randomUuid } from '#core/uuid.ts';
import { activeModule } from './host-page.ts';
import { daily } from './panel-state.ts';

const API_TIMEOUT_MS = 20_000;
/** Giving up on a model turn is costly, for its write may have happened. */
const AI_TURN_TIMEOUT_MS = 120_000;
const API_RETRY_DELAY_MS = 600;
const NO_LIMIT = 999_999;

const ordinary = () => ({ signal: AbortSignal.timeout(API_TIMEOUT_MS) });
const modelTurn = () => ({ signal: AbortSignal.timeout(AI_TURN_TIMEOUT_MS) });

/** Only for reads: a repeated POST could repeat a write. */
async function withRetry<Data>(read: () => Promise<Result<Data>>): Promise<Result<Data>> {
  const first = await read();
  if (first.ok || !(isNetworkFailure(first) || first.status >= 500)) return first;
  await pause(API_RETRY_DELAY_MS);
  return read();
}

/** Empty when no reply came. */
export function apiErrorText({ status, data }: Failure): string {
  return status === 0 ? '' : `API error: ${status} ${data.error || data.message || ''}`.trim();
}

/** A company without an AI key also gets a 409, and a new session would not help it. */
export function isStaleSessionError(failure: Failure): boolean {
  if (failure.data.error === 'not_configured') return false;
  return (
    [404, 409].includes(failure.status) ||
    /session_not_found|session_not_active|session expired/.test(apiErrorText(failure))
  );
}

export async function fetchDailyUsage(): Promise<void> {
  const result = await companyInQuery.call('GET /ai-agent/daily-usage');
  if (!result.ok) return;
  const [used, limit] = [result.data.messagesUsed ?? 0, result.data.messagesLimit || NO_LIMIT];
  daily.value = { used, limit };
  writeForTab('vexla-ai-daily-used', String(used));
  writeForTab('vexla-ai-daily-limit', String(limit));
}

/** Always gives an id. No request is answered on an offline one, which then counts as stale. */
export async function createSession(): Promise<string> {
  const { userId = '', roles = [], permissions = [] } = actor.value ?? {};
  const body = { activeModule: activeModule(), userId, userRoles: roles, userPermissions: permissions };
  const result = await companyData.call('POST /ai-agent/sessions', { body, ...ordinary() });
  return (result.ok && result.data.sessionId) || `offline_${randomUuid()}`;
}

export function listSessions() {
  return withRetry(() => companyInQuery.rows('GET /ai-agent/sessions', 'sessions?', ordinary()));
}

export function readSession(sessionId: string) {
  return withRetry(() =>
    companyInQuery.rows('GET /ai-agent/sessions/:sessionId', 'messages?', { params: { sessionId }, ...ordinary() }),
  );
}

export function deleteSession(sessionId: string) {
  return companyInQuery.call('DELETE /ai-agent/sessions/:sessionId', { params: { sessionId }, ...ordinary() });
}

export function sendMessageApi(sessionId: string, content: string, attachments: AgentAttachment[]) {
  return companyInQuery.call('POST /ai-agent/sessions/:sessionId/messages', {
    params: { sessionId },
    body: { tenantId: tenantId(), content, ...(attachments.length > 0 && { attachments }) },
    ...modelTurn(),
  });
}

type CallAddress = { sessionId: string; toolCallId: string };

export function confirmToolCallApi(params: CallAddress) {
  return companyInQuery.call('POST /ai-agent/sessions/:sessionId/confirm/:toolCallId', { params, ...modelTurn() });
}

export function rejectToolCallApi(params: CallAddress) {
  return companyInQuery.call('POST /ai-agent/sessions/:sessionId/reject/:toolCallId', { params, ...ordinary() });
}

/** The tool may have been a move to another page, which this request must outlive. */
export function completeClientToolCallApi(params: CallAddress, result: unknown) {
  return companyInQuery.call('POST /ai-agent/sessions/:sessionId/complete/:toolCallId', {
    params,
    body: { result, status: 'executed' },
    keepalive: true,
    ...modelTurn(),
  });
}
