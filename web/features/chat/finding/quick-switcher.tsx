/*
 * Gathers channels, direct chats, teammates, tags and tasks into one searchable list and takes the
 * member to the entry chosen. Each row carries its own jump function, so the dialog needs no
 * knowledge of kinds: it closes with the chosen row, and the function that opened it then runs
 * that row's jump. The rows are built afresh from shared signals at each render, while the typed
 * text and the active row belong to the dialog alone.
 */
import { useSignal } from '@preact/signals';
import { ClipboardList, Hash, type LucideIcon, MessageCircle, Tag, User } from 'lucide-preact';
import { holdsTyped } from '#contract/search-text.ts';
import { lang } from '#core/language.ts';
import { OptionList, stepRow } from '#ui/form/options/option-list.tsx';
import type { Option } from '#ui/form/options/options.ts';
import { Dialog } from '#ui/overlay/dialog.tsx';
import { type CloseDialog, openDialog } from '#ui/overlay/open-dialog.tsx';
import { SearchBox } from '#ui/screen/search-box.tsx';
import { tags } from '../chat-state.ts';
import {
  channels,
  conversationName,
  directChats,
  openDirectMessage,
  selectChannel,
} from '../conversations/conversations.ts';
import { TW } from '../host-page.ts';
import { teammates } from '../people/people.ts';
import { openTagUsage } from './tags-manager.tsx';
import { tagUses } from './tags.ts';

const MOST_RESULTS = 30;

interface Place extends Option {
  icon: LucideIcon;
  jump: (id: string) => unknown;
}

function allPlaces(): Place[] {
  const ofKind = (icon: LucideIcon, jump: Place['jump'], options: Option[]) =>
    options.map((option) => ({ ...option, icon, jump }));
  const channelOptions = channels.value.map(({ id, name, topic }) => ({
    value: id,
    label: `#${name}`,
    aside: topic || lang('channel', 'chaneli'),
  }));
  const chatOptions = directChats.value.map((chat) => ({ value: chat.id, label: conversationName(chat), aside: 'DM' }));
  const memberOptions = teammates.value.map(({ id, name, role }) => ({
    value: id,
    label: name,
    aside: role || lang('member', 'mshiriki'),
  }));
  const tagOptions = tags.value.map((tag) => ({ value: tag.id, label: `#${tag.name}`, aside: tagUses(tag) }));
  // Tasks come from the page around the chat, so there are none to list until TW is set. A task's
  // taskId is preferred to its id, and the result is what openTask receives.
  const taskOptions = (TW.value?.listTasks() ?? []).map(({ taskId, id = '', title, status }) => ({
    value: taskId || id,
    label: title,
    aside: `${lang('Task', 'Kazi')} · ${status || 'todo'}`,
  }));
  // The order decides what survives the cut at MOST_RESULTS. If 20 channels and 12 chats match,
  // the rows are those 20 channels and the first 10 chats, and no teammate, tag or task shows
  // until the text is narrowed.
  return [
    ...ofKind(Hash, selectChannel, channelOptions),
    ...ofKind(MessageCircle, selectChannel, chatOptions),
    ...ofKind(User, openDirectMessage, memberOptions),
    ...ofKind(Tag, openTagUsage, tagOptions),
    ...ofKind(ClipboardList, (id) => TW.value?.openTask(id), taskOptions),
  ];
}

function QuickSwitcher({ close }: { close: CloseDialog<Place> }) {
  const search = useSignal('');
  const active = useSignal(0);
  const wanted = search.value.toLowerCase();
  const results = allPlaces()
    .filter(({ label }) => holdsTyped(label, wanted))
    .slice(0, MOST_RESULTS);

  function type(text: string) {
    search.value = text;
    // An index kept from the longer list could point past the new one: row 5 means nothing once
    // two matches remain.
    active.value = 0;
  }

  function handleKey(event: KeyboardEvent) {
    // With no matches this closes the dialog with undefined, and no jump follows.
    if (event.key === 'Enter') close(results[active.value]);
    else if (event.key === 'ArrowDown') active.value = stepRow(results, active.value, 1);
    else if (event.key === 'ArrowUp') active.value = stepRow(results, active.value, -1);
    else return;
    // Reached just for the three keys handled above. Other keys return earlier and keep their
    // normal effect in the search box.
    event.preventDefault();
  }

  return (
    <Dialog title={lang('Jump to', 'Nenda kwa')} class="chat-switcher">
      <div onKeyDown={handleKey}>
        <SearchBox
          id="vxQsInput"
          placeholder={lang(
            'Jump to channel, DM, task, doc, member...',
            'Nenda kwa chaneli, gumzo, kazi, hati, mtu...',
          )}
          value={search.value}
          onInput={type}
        />
      </div>
      <OptionList
        id="vxQsResults"
        label={lang('Results', 'Matokeo')}
        rows={results}
        active={active.value}
        rowAction={(place) => <place.icon size={16} aria-hidden="true" />}
        onChoose={close}
      />
      {results.length === 0 && <p class="muted">{lang('No matches', 'Hakuna matokeo')}</p>}
      <p class="chat-hint">{lang('↑ ↓ navigate · ↵ jump · esc close', '↑ ↓ sogea · ↵ nenda · esc funga')}</p>
    </Dialog>
  );
}

export async function openQuickSwitcher(): Promise<void> {
  const place = await openDialog<Place>((close) => <QuickSwitcher close={close} />);
  // The jump waits until the dialog has answered, since it may open a dialog of its own, as
  // openTagUsage does.
  place?.jump(place.value);
}
