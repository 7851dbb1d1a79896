/*
 * Draws a message's text with its formatting, links and clickable chips for people, channels, tags
 * and tasks. One combined pattern splits the text, and the place of each piece in the result tells
 * which mark matched and so which function draws it. Formatting marks pass their inside through
 * the same split again, so a chip can stand within bold text or a quote.
 */
import type { ComponentChildren } from 'preact';
import { classNames } from '#ui/class-names.ts';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { tags } from '../chat-state.ts';
import { channels, openDirectMessage, selectChannel } from '../conversations/conversations.ts';
import { TW } from '../host-page.ts';
import { isSelfId, memberById, personOf, teammates } from '../people/people.ts';

/**
 * Loaded on click because tags-manager.tsx imports MessageText from here; a plain import would
 * make the two modules depend on each other while loading.
 */
const openTagUsage = async (tagId: string) =>
  (await forDialog(import('../finding/tags-manager.tsx')))?.openTagUsage(tagId);

interface ChipProps {
  forReader?: boolean;
  colour?: string;
  onClick?: (() => unknown) | undefined;
  children: ComponentChildren;
}

/**
 * Without onClick the chip is a span, so a mention of somebody who cannot be written to is not
 * offered as a button.
 */
function Chip({ forReader, colour, onClick, children }: ChipProps) {
  const look = { class: classNames('chat-chip', forReader && 'is-for-reader'), style: { '--chip': colour } };
  return onClick ? (
    <button type="button" {...look} onClick={() => void onClick()}>
      {children}
    </button>
  ) : (
    <span {...look}>{children}</span>
  );
}

function mention(id: string) {
  // Both ids go through personOf, so a person known under two ids is still recognised as a
  // teammate.
  const isTeammate = teammates.value.some((teammate) => personOf(teammate.id) === personOf(id));
  return (
    <Chip forReader={isSelfId(id)} onClick={isTeammate ? () => openDirectMessage(id) : undefined}>
      @{memberById(id).name}
    </Chip>
  );
}

function channelOrTag(word: string) {
  // A channel wins over a tag of the same name. The word ops finds a channel named ops, or one
  // whose id is ops or c-ops.
  const channel = channels.value.find(({ id, name }) => name === word || id === word || id === `c-${word}`);
  if (channel) return <Chip onClick={() => selectChannel(channel.id)}>#{channel.name}</Chip>;
  const tag = tags.value.find(({ name }) => name === word);
  // The capture left the # out, so it is put back here.
  if (!tag) return `#${word}`;
  return (
    <Chip colour={tag.color} onClick={() => openTagUsage(tag.id)}>
      #{tag.name}
    </Chip>
  );
}

function link(address: string) {
  return (
    <a href={address} target="_blank" rel="noopener noreferrer">
      {address}
    </a>
  );
}

/** Each has one capture. The mark that starts first wins, so nothing inside a link's address becomes a chip. */
const MARKS: [RegExp, (inside: string) => ComponentChildren][] = [
  [/```([^]*?)```/, (inside) => <pre>{marked(inside)}</pre>],
  [/`([^`\n]+)`/, (inside) => <code>{marked(inside)}</code>],
  [/^>[ \t]?(.+)\n?/, (inside) => <blockquote>{marked(inside)}</blockquote>],
  [/\*\*([^*\n]+)\*\*/, (inside) => <strong>{marked(inside)}</strong>],
  [/\*([^*\n]+)\*/, (inside) => <em>{marked(inside)}</em>],
  [/~~([^~\n]+)~~/, (inside) => <s>{marked(inside)}</s>],
  [/(https?:\/\/[^\s<]+)/, link],
  [/(?<!\w)@(here|channel|everyone)\b/, (word) => <Chip forReader>@{word}</Chip>],
  [/(?<!\w)@([a-zA-Z0-9-]+)/, mention],
  [/#([a-zA-Z0-9-]+)/, channelOrTag],
  [/!task-([a-zA-Z0-9-]+)/, (id) => <Chip onClick={TW.value && (() => TW.value?.openTask(id))}>!task-{id}</Chip>],
];

const ANY_MARK = new RegExp(MARKS.map(([{ source }]) => source).join('|'), 'gm');

/** A split gives a plain stretch, then one capture for each mark, of which only the one that matched is set. */
function marked(text: string): ComponentChildren {
  return text.split(ANY_MARK).map((piece: string | undefined, place) => {
    // With 11 marks the pieces repeat every 12 places. In "see #ops now", "see " is at place 0,
    // "ops" at place 10, which picks MARKS[9], and " now" at place 12, where the index is -1 and
    // the piece stays plain. A second capture in any pattern would shift all that follow.
    const mark = MARKS[(place % (MARKS.length + 1)) - 1];
    return piece !== undefined && mark ? mark[1](piece) : piece;
  });
}

/** The text is only ever text inside our own elements, so markup in it cannot come alive. */
export function MessageText({ text }: { text: string }) {
  return text ? <div class="message-text chat-text">{marked(text)}</div> : null;
}
