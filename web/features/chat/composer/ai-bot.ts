/*
 * Puts a member's question to the bot and adds the reply to the same conversation or thread.
 * `askBot` shows the bot as typing, takes the session from `ensureAiSession`, sends the question
 * and adds what comes back. The session is held for the whole module and is dropped when it could
 * not be made or the service no longer accepts it, so that the next question starts another.
 */
import { lang, language } from '#core/language.ts';
import { failureText, type Result } from '#core/requests/request.ts';
import { tenantId } from '#core/session/session-store.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { chatData } from '../backend/chat-data.ts';
import { selfUserId } from '../chat-state.ts';
import { addMessage } from '../messages/messages.ts';
import { AI_BOT } from '../people/people.ts';
import { endTyping, noteTyping } from '../people/presence.ts';

/** Shared, so that a burst of questions makes one conversation. */
let session: Promise<Result<{ sessionId: string }>> | undefined;

export const mentionsBot = (text: string) => /(?<!\w)@(u-ai-bot|ai)(?![\w-])/i.test(text);

async function ensureAiSession(): Promise<string | undefined> {
  const locale = language.value === 'sw' ? 'sw-TZ' : 'en-US';
  // The promise is stored before it is awaited, so a second question meanwhile waits for the same
  // request. The locale is that of the question which started the session.
  session ??= chatData.call('POST /ai-agent/sessions', {
    body: { tenantId: tenantId(), userId: selfUserId(), activeModule: 'teamwork', locale },
  });
  const result = await session;
  if (result.ok && result.data.sessionId) return result.data.sessionId;
  // A kept failure would be handed to every later question without a new request.
  session = undefined;
  return undefined;
}

/** The answer stays on this device: other members see only the question. */
export async function askBot(
  content: string,
  place: { channel: string; threadOf?: string | undefined },
): Promise<void> {
  noteTyping(place.channel, AI_BOT.id);
  const sessionId = await ensureAiSession();
  if (!sessionId) {
    return toast(
      lang('AI unavailable — session could not be created', 'AI haipatikani — mazungumzo hayakuanzishwa'),
      'error',
    );
  }
  const result = await chatData.call('POST /ai-agent/sessions/:sessionId/messages', {
    params: { sessionId },
    body: { content, tenantId: tenantId() },
  });
  endTyping(place.channel, AI_BOT.id);
  if (!result.ok) {
    // The service has forgotten the conversation, or ended it.
    if ([404, 409].includes(result.status)) session = undefined;
    // After other failures the session stays, and the next question goes on in it.
    return toast(failureText(result), 'error');
  }
  // An empty reply falls back to the message; when both are empty, nothing is added.
  const text = result.data.reply || result.data.message;
  if (text) addMessage({ ...place, userId: AI_BOT.id, text });
}
