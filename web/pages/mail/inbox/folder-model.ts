/*
 * Turns the server's folder rows into what the interface shows: a kind, a label, an icon and an
 * unread count. describeFolder does this for one row, folderModel applies it to the open mailbox
 * and sorts the result, and shownFolder picks the active folder from it.
 */
import { computed } from '@preact/signals';
import { Archive, FilePen, Folder, Inbox, type LucideIcon, Send, ShieldAlert, Trash2 } from 'lucide-preact';
import type { FolderRow } from '#contract/mail/letter.ts';
import { lang } from '#core/language.ts';
import { activeFolder, customFolders, folders } from './inbox-state.ts';

/** In the order in which they are shown. `names` knows a folder whose server gives no special use. */
const STANDARD_FOLDERS = [
  { kind: 'inbox', icon: Inbox, names: /^inbox$/, label: () => lang('Inbox', 'Kikasha') },
  { kind: 'sent', icon: Send, names: /^sent( items| mail)?$/, label: () => lang('Sent', 'Zilizotumwa') },
  { kind: 'drafts', icon: FilePen, names: /^drafts?$/, label: () => lang('Drafts', 'Rasimu') },
  { kind: 'archive', icon: Archive, names: /^archives?$/, label: () => lang('Archive', 'Kumbukumbu') },
  { kind: 'junk', icon: ShieldAlert, names: /^(spam|junk( e-?mail)?)$/, label: () => lang('Spam', 'Barua taka') },
  { kind: 'trash', icon: Trash2, names: /^(trash|deleted( items)?)$/, label: () => lang('Trash', 'Tupio') },
] as const;

/**
 * The position in this list is the sort rank. The plain kind comes last, so a person's own folders
 * follow the standard ones.
 */
const KINDS = [...STANDARD_FOLDERS.map(({ kind }) => kind), 'folder' as const];

export interface ShownFolder {
  /**
   * The server's full name, which identifies the folder; the label is for display only.
   */
  name: string;
  kind: (typeof KINDS)[number];
  label: string;
  icon: LucideIcon;
  unseen: number;
}

function describeFolder({ name, specialUse = '', unseen = 0 }: FolderRow): ShownFolder {
  // Only the last part of a path counts: "INBOX.Sent" gives "Sent", and "Archive/2024" gives
  // "2024", which matches no standard name and stays a plain folder.
  const lastPart = name.split(/[./]/).at(-1) ?? name;
  const use = specialUse.toLowerCase().replace('\\', '');
  // The declared use wins over the name, so a folder called "Spam" that is marked "\Trash" counts
  // as trash. A use that isn't among the kinds falls back to the name.
  const standard =
    STANDARD_FOLDERS.find(({ kind }) => kind === use) ??
    STANDARD_FOLDERS.find(({ names }) => names.test(lastPart.toLowerCase()));
  if (!standard) return { name, unseen, kind: 'folder', icon: Folder, label: lastPart };
  return { name, unseen, kind: standard.kind, icon: standard.icon, label: standard.label() };
}

/** What any mailbox has, without one's unread counts. */
export const standardFolders = (rows: FolderRow[]): FolderRow[] =>
  rows.filter((row) => describeFolder(row).kind !== 'folder').map(({ unseen: _unseen, ...row }) => row);

/** The folders of the open mailbox: the standard ones, then the person's own by name. */
export const folderModel = computed(() => {
  // Later entries replace earlier ones of the same name, so a row from folders overrides its
  // counterpart in customFolders.
  const byName = new Map([...customFolders.value, ...folders.value].map((row) => [row.name, describeFolder(row)]));
  return [...byName.values()].toSorted(
    (one, other) => KINDS.indexOf(one.kind) - KINDS.indexOf(other.kind) || one.label.localeCompare(other.label),
  );
});

/**
 * While the active folder isn't in the model, it is described by its name alone: "INBOX" still
 * gets the inbox label and icon, with 0 unread.
 */
export const shownFolder = computed(
  () =>
    folderModel.value.find(({ name }) => name === activeFolder.value) ?? describeFolder({ name: activeFolder.value }),
);
