/*
 * Runs the chat in the background for the whole page and offers `VxChat` as its handle. `load`
 * does the work that must happen once per page, while `start` and `destroy` open and close a
 * listening period held in `running`.
 */
import { effect } from '@preact/signals';
import { sumBy } from '#contract/money.ts';
import { connect } from './backend/sync.ts';
import { conversations, keepChatOnDevice, selectedChannel } from './chat-state.ts';
import { openDmPicker } from './conversations/conversation-actions.ts';
import { type TaskAssignment, unreadTotal } from './host-page.ts';
import { unreadFor } from './messages/messages.ts';
import { postTaskAssignment } from './messages/task-assignment.ts';
import { loadTeamDirectoryIntoState } from './people/directory.ts';
import { cleanUpTyping } from './people/presence.ts';

let isLoaded = false;
let running: AbortController | undefined;

function load(): void {
  isLoaded = true;
  keepChatOnDevice();
  effect(() => {
    // The open conversation is left out, so its unread messages do not add to the total.
    const elsewhere = conversations.value.filter(({ id }) => id !== selectedChannel.value);
    unreadTotal.value = sumBy(elsewhere, unreadFor);
  });
  Object.assign(globalThis, { VxChat });
}

/** Starts listening, whether or not the chat is drawn. A second call changes nothing. */
function start(): void {
  if (running) return;
  if (!isLoaded) load();
  running = new AbortController();
  void connect(running.signal);
  void loadTeamDirectoryIntoState();
  cleanUpTyping(running.signal);
}

export const VxChat = {
  start,
  /** Signs off and stops listening. What the device holds stays. */
  destroy(): void {
    running?.abort();
    // Clearing this lets `start` work again; `isLoaded` stays true, so the effect is not set up
    // twice.
    running = undefined;
  },
  unreadTotal: () => unreadTotal.value,
  openDmPicker() {
    start();
    return openDmPicker();
  },
  postTaskAssignment(assignment: TaskAssignment) {
    start();
    return postTaskAssignment(assignment);
  },
};
