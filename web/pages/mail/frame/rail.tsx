/*
 * Draws the side navigation as groups of links for folders, mailboxes and pages, narrowed by what
 * is typed in the search box. The groups are rebuilt at each drawing, and only the typed text and
 * the folding of the mailboxes are kept as state. A click and the Enter key both go through
 * `follow`, which resets that state before it runs the link.
 */
import { ChevronDown, ChevronRight, FolderPlus } from 'lucide-preact';
import { useState } from 'preact/hooks';
import { lang } from '#core/language.ts';
import { BrandMark } from '#shell/public/brand-mark.tsx';
import { present } from '#ui/present.ts';
import { SearchBox } from '#ui/screen/search-box.tsx';
import { mailboxList } from '../accounts/mailboxes.ts';
import { createFolderLabel, openCreateFolderSheet } from '../inbox/folder-sheets.tsx';
import { inboxFetched } from '../inbox/inbox-state.ts';
import { BRAND } from '../sign-in/sign-in-card.tsx';
import { folderLinks, mailboxLink, NavButton, type NavLink } from './nav-links.tsx';
import { goToMail, goToTab } from './navigation.ts';
import { navModel, PAGES } from './pages.ts';
import { type Tab, tab } from './view-state.ts';

const pageLink = (page: Tab): NavLink => ({
  label: PAGES[page].label(),
  icon: PAGES[page].icon,
  isCurrent: tab.value === page,
  run: () => goToTab(page),
});

/**
 * `folds` marks a group that is drawn closed until its heading is pressed or something is typed.
 */
function railGroups(): { label: string; links: NavLink[]; folds?: boolean }[] {
  const folders = folderLinks();
  // While no folders are known, a plain Mail link stands in for them, so that the mail stays
  // within reach. The link for a new folder waits until the inbox has been fetched.
  const mailLinks = present<NavLink>([
    ...folders,
    folders.length === 0 && { ...pageLink('email'), run: () => goToMail() },
    inboxFetched.value && { label: createFolderLabel(), icon: FolderPlus, run: openCreateFolderSheet },
  ]);
  return [
    { label: lang('Folders', 'Folda'), links: mailLinks },
    { label: lang('Mailboxes', 'Masanduku'), links: mailboxList.value.map(mailboxLink), folds: true },
    ...navModel().map(({ label, pages }) => ({ label, links: pages.map(pageLink) })),
  ];
}

export function Rail() {
  const [find, setFind] = useState('');
  // Counts only while the search box is empty: a search shows the matching mailboxes whether the
  // group is open or not.
  const [showsMailboxes, setShowsMailboxes] = useState(false);
  // Labels are compared in lower case, so " SPAM " finds "Spam". An empty needle is part of every
  // label and filters nothing.
  const needle = find.trim().toLowerCase();
  const Chevron = showsMailboxes ? ChevronDown : ChevronRight;
  // Groups left without links are dropped, which keeps lone headings off the rail and makes the
  // first link of the first group the one that Enter takes.
  const groups = railGroups()
    .map((group) => ({ ...group, links: group.links.filter(({ label }) => label.toLowerCase().includes(needle)) }))
    .filter(({ links }) => links.length > 0);

  // Takes undefined too, for Enter when nothing matches: the search is then cleared and nothing is
  // opened.
  function follow(link: NavLink | undefined) {
    setFind('');
    setShowsMailboxes(false);
    return link?.run();
  }

  // Hears the keys as they bubble up from the search box to the element around it.
  function handleKey({ key }: KeyboardEvent) {
    if (key === 'Escape') setFind('');
    if (key === 'Enter') follow(groups[0]?.links[0]);
  }

  return (
    <nav class="mail-rail" aria-label={lang('Folders and pages', 'Folda na kurasa')}>
      <BrandMark brand={BRAND} />
      <div onKeyDown={handleKey}>
        <SearchBox id="sideFind" value={find} onInput={setFind} placeholder={lang('Jump to…', 'Nenda kwa…')} />
      </div>
      {groups.map(({ label, links, folds }) => (
        <div key={label} role="group" aria-label={label}>
          {folds && !needle ? (
            <button
              type="button"
              class="mail-rail-heading"
              aria-expanded={showsMailboxes}
              onClick={() => setShowsMailboxes(!showsMailboxes)}
            >
              {label} · {links.length}
              <Chevron size={14} aria-hidden="true" />
            </button>
          ) : (
            <div class="mail-rail-heading">{label}</div>
          )}
          {(!folds || needle || showsMailboxes) &&
            links.map((link) => <NavButton link={{ ...link, run: () => follow(link) }} />)}
        </div>
      ))}
      {groups.length === 0 && <p class="muted">{lang('Nothing matches.', 'Hakuna kinacholingana.')}</p>}
    </nav>
  );
}
