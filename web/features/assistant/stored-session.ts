import { lang } from '#core/language.ts';
import { failureText } from '#core/requests/request.ts';
import { readForTab } from '#core/storage/storage.ts';
import { isStaleSessionError, readSession } from './agent-service.ts';
import { activeModule } from './host-page.ts';
import {
  addMessage,
  isWaiting,
  messages,
  type PanelCall,
  resetConversation,
  SESSION_KEY,
  sessionId,
  showsHistory,
  updateCall,
  waitingFor,
  watchConversation,
} from './panel-state.ts';
import { messagesForDisplay } from './texts/stored-messages.ts';

/** One that was not asked for is not missed when the service has dropped it. */
export async function reopenSession(id: string, isWanted = true): Promise<boolean> {
  showsHistory.value = false;
  resetConversation(id);
  waitingFor.value = 'session';
  const isShown = watchConversation();
  const result = await readSession(id);
  if (!isShown()) return false;
  waitingFor.value = undefined;
  if (result.ok) messages.value = messagesForDisplay(result.data);
  else if (!isWanted && isStaleSessionError(result)) resetConversation();
  else
    addMessage({
      error: `${lang('Could not load this chat.', 'Imeshindwa kupakia mazungumzo haya.')} ${failureText(result)}`,
    });
  return result.ok;
}

/** The assistant's own move to this page may still be under way at the service. */
const ledHere = (call: PanelCall) =>
  isWaiting(call) && call.name === 'frontend.navigate' && call.arguments.module === activeModule();

/** On a new page, the panel goes on with what this tab has been talking about. */
export async function takeUpSession(): Promise<void> {
  const id = readForTab(SESSION_KEY);
  if (!id || sessionId.value || messages.value.length > 0 || waitingFor.value) return;
  if (!(await reopenSession(id, false))) return;
  for (const call of messages.value.flatMap(({ toolCalls }) => toolCalls).filter(ledHere))
    updateCall(call.id, { status: 'executed' });
}
