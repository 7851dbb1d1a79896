/*
 * Lists the member's past chats over the panel, where each can be reopened or deleted. `History`
 * loads the sessions and draws a `SessionItem` for each. A deletion goes through `removeSession`,
 * which also clears the panel if the open chat was the one deleted, and only when it succeeds does
 * the item tell `History` to drop its row. The open chat is known by the shared `sessionId`, which
 * also marks its row as selected.
 */
import { Trash2, X } from 'lucide-preact';
import type { SessionSummary } from '#contract/ai/agent-session.ts';
import { counted, inWords } from '#contract/wording.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { succeed } from '#core/requests/request.ts';
import { useResource } from '#core/requests/resource.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { IconButton } from '#ui/actions/button.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { Item, ItemList } from '#ui/display/item-list.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { deleteSession, listSessions } from './agent-service.ts';
import { pageBridge } from './host-page.ts';
import { resetConversation, sessionId, showsHistory } from './panel-state.ts';
import { reopenSession } from './stored-session.ts';
import { sanitizeHistoryPreview } from './texts/clean-text.ts';

/**
 * The caller decides whether to ask first: without `confirm` no question is handed on, as with the
 * bin button in the list. The result tells the caller whether the session is gone.
 */
export async function removeSession(id: string, confirm?: { message: string; danger: true }): Promise<boolean> {
  async function request() {
    const result = await deleteSession(id);
    // One that the service does not know is as good as deleted.
    return result.status === 404 ? succeed({}) : result;
  }
  const isDeleted = await runRequest({ confirm, request });
  // The comparison is made after the request, so it goes by the session that is open by then. A
  // failed deletion leaves the conversation as it was.
  if (isDeleted && sessionId.value === id) resetConversation();
  return isDeleted;
}

function historyTitle({ title, lastMessagePreview, activeModule }: SessionSummary): string {
  // The fallback gives even a session without a module something to be named after.
  const module = activeModule || 'dashboard';
  // Blank text counts as missing, since `||` passes over an empty string where `??` would keep it.
  // A title of spaces alone thus gives way to the last message, then to the page's label for the
  // module, and at last to the module's own name in words.
  return (
    title?.trim() ||
    sanitizeHistoryPreview(lastMessagePreview ?? '') ||
    pageBridge.value?.moduleLabel(module) ||
    inWords(module)
  );
}

function SessionItem({ session, onDeleted }: { session: SessionSummary; onDeleted: () => void }) {
  const { sessionId: id, createdAt, messageCount = 0 } = session;
  const title = historyTitle(session);
  // In an untitled chat the last message already serves as the title, so the preview equals it and
  // is not drawn twice. A chat with neither gets its module as the title and this text below.
  const preview =
    sanitizeHistoryPreview(session.lastMessagePreview ?? '') || lang('Empty conversation', 'Mazungumzo matupu');
  return (
    <Item
      title={title}
      detail={
        <>
          {preview !== title && <p>{preview}</p>}
          {dotted(formatCalendarDate(createdAt), lang(counted(messageCount, 'message'), `jumbe ${messageCount}`))}
        </>
      }
      selected={id === sessionId.value}
      onClick={() => reopenSession(id)}
      trailing={
        <IconButton
          size="small"
          icon={Trash2}
          label={lang('Delete chat', 'Futa mazungumzo')}
          onClick={async () => (await removeSession(id)) && onDeleted()}
        />
      }
    />
  );
}

export function History() {
  const sessions = useResource(listSessions, []);
  // Sessions are compared by identity, so `drop` must be given the very object from the list, as
  // the mapping below does. A copy with the same id would remove nothing.
  const drop = (gone: SessionSummary) => sessions.update((all) => all.filter((session) => session !== gone));
  return (
    <div id="aiHistoryOverlay" class="ai-mode-history">
      <div class="ai-mode-bar">
        <div class="ai-mode-heading">
          <h3>{lang('Chat history', 'Historia ya mazungumzo')}</h3>
          <small>
            {lang(
              'Your latest chats. Delete any that you no longer need.',
              'Mazungumzo yako ya karibuni. Futa usiyoyahitaji.',
            )}
          </small>
        </div>
        <IconButton
          id="aiHistoryCloseBtn"
          size="small"
          icon={X}
          label={lang('Close history', 'Funga historia')}
          onClick={() => (showsHistory.value = false)}
        />
      </div>
      <div id="aiHistoryList">
        <Loaded resource={sessions} failed={lang('Could not load the history.', 'Imeshindwa kupakia historia.')}>
          {(all) =>
            all.length === 0 ? (
              <EmptyState compact>{lang('No past chats yet.', 'Bado hakuna mazungumzo ya awali.')}</EmptyState>
            ) : (
              <ItemList>
                {all.map((session) => (
                  <SessionItem key={session.sessionId} session={session} onDeleted={() => drop(session)} />
                ))}
              </ItemList>
            )
          }
        </Loaded>
      </div>
    </div>
  );
}
