/*
 * Holds a conversation with the AI agent on behalf of the document tools. Each turn makes sure a
 * session exists, posts the prompt and retries with growing pauses when no usable reply comes
 * back. The session id is kept at module level, so successive turns share one conversation.
 */
import { companyData } from '#core/session/company-data.ts';
import { actingUserId, actor, tenantId } from '#core/session/session-store.ts';
import { readForTab, writeForTab } from '#core/storage/storage.ts';
import { pause } from '#core/time/pause.ts';

const PANEL_SESSION_KEY = 'vexla-ai-session';
const TIMEOUT_MS = 60_000;
const MOST_ATTEMPTS = 3;

let sessionId: string | undefined;

/** The assistant panel's session is borrowed when it has a real one. */
async function ensureSession(): Promise<string | undefined> {
  const borrowed = readForTab(PANEL_SESSION_KEY);
  // An id already held wins over the borrowed one, so a conversation does not switch sessions
  // midway.
  if (borrowed && !borrowed.includes('offline_')) sessionId ??= borrowed;
  if (sessionId) return sessionId;
  const created = await companyData.call('POST /ai-agent/sessions', {
    body: {
      activeModule: 'filing-pro',
      userId: actingUserId(),
      userRoles: actor.value?.roles ?? [],
      userPermissions: actor.value?.permissions ?? [],
    },
    signal: AbortSignal.timeout(TIMEOUT_MS),
  });
  if (created.ok) sessionId = created.data.sessionId;
  return sessionId;
}

interface Turn {
  reply?: string;
  /** Where an AI key is saved, while there is none. */
  needsKey?: string | undefined;
}

async function attemptTurn(content: string): Promise<Turn & { retryAfterMs?: number }> {
  const id = await ensureSession();
  if (!id) return { retryAfterMs: 500 };
  const result = await companyData.call('POST /ai-agent/sessions/:sessionId/messages', {
    params: { sessionId: id },
    query: { tenantId: tenantId() },
    body: { content },
    signal: AbortSignal.timeout(TIMEOUT_MS),
  });
  if (result.ok) return result.data.reply ? { reply: result.data.reply } : { retryAfterMs: 600 };
  // Retrying cannot supply a missing key, so the turn ends here without a delay.
  if (result.data.error === 'not_configured') return { needsKey: result.data.message };
  if (result.status !== 404 && result.status !== 409) return { retryAfterMs: 600 };
  // Both copies must go: with only the variable cleared, ensureSession would borrow the same
  // rejected id from tab storage again.
  sessionId = undefined;
  writeForTab(PANEL_SESSION_KEY, null);
  return { retryAfterMs: 400 };
}

/** One turn with the AI, without a reply once the attempts are spent. It shows nothing itself. */
export async function aiTurn(prompt: string, attempt = 1): Promise<Turn> {
  const { retryAfterMs, ...turn } = await attemptTurn(prompt);
  if (!retryAfterMs || attempt >= MOST_ATTEMPTS) return turn;
  // The pause grows with the attempt: 600 ms gives waits of 600 and 1200, and the third attempt
  // returns whatever it got.
  await pause(retryAfterMs * attempt);
  return aiTurn(prompt, attempt + 1);
}

export const aiChat = async (prompt: string) => (await aiTurn(prompt)).reply;
