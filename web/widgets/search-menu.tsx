/*
 * Draws a button that opens a popover of grouped entries and narrows them as the person types. The
 * groups come from a function that is called on every render, once to decide whether the button is
 * shown at all and again to fill the open panel. A click or the Enter key picks an entry, and in
 * both cases the menu closes before the entry runs. Closing hands the focus back to the button if
 * it was inside the menu.
 */
import { ChevronDown, type LucideIcon } from 'lucide-preact';
import type { ComponentChildren } from 'preact';
import { useLayoutEffect, useRef, useState } from 'preact/hooks';
import { holdsTyped } from '#contract/search-text.ts';
import { Button } from '#ui/actions/button.tsx';
import { Popover } from '#ui/overlay/popover.tsx';
import { SearchBox } from '#ui/screen/search-box.tsx';
import { isPhoneLayout } from '#ui/theme/phone-layout.ts';
import '#ui/actions/menu.css';
import './search-menu.css';

export interface MenuEntry {
  label: string;
  /** A small second line. */
  detail?: string;
  /**
   * Text is shown as it is; a component is drawn as an icon.
   */
  icon?: LucideIcon | string | undefined;
  /**
   * Its result is not used, and the menu has been told to close by the time it runs.
   */
  run: () => unknown;
  /** Searched, but not shown. */
  keywords?: string;
  current?: boolean;
  /** Beside the entry's own button. */
  aside?: ComponentChildren;
}

export interface MenuGroup {
  head?: string | undefined;
  entries: MenuEntry[];
}

interface SearchMenuProps {
  id: string;
  label: string;
  icon: LucideIcon;
  /** A phone shows the icon alone. */
  shrinks?: boolean;
  /** Without any entry, as for a role that may only read, there is no button unless `empty` has something to say. */
  groups: () => MenuGroup[];
  placeholder: string;
  noMatch: string;
  empty?: string;
  hint?: string;
}

/** A heading that matches keeps its whole group. */
function matching(groups: MenuGroup[], typed: string): MenuGroup[] {
  // A missing heading or missing keywords count as empty text.
  const holds = (text = '') => holdsTyped(text, typed);
  // With “Sales” and “Stock” under the heading “Reports”, a text found in “Reports” keeps both,
  // while one found in “Sales” alone keeps that entry. Groups left without entries are dropped, so
  // no heading stands over nothing.
  return groups
    .map(({ head, entries }) => ({
      head,
      entries: entries.filter(({ label, keywords }) => holds(label) || holds(keywords) || holds(head)),
    }))
    .filter(({ entries }) => entries.length > 0);
}

function Entry({ entry, close }: { entry: MenuEntry; close: () => void }) {
  // JSX takes a lower-case tag for an HTML element, so the component needs a capital letter.
  const { icon: Icon } = entry;
  function choose() {
    // Closing moves the focus to the button. Running the entry afterwards lets it put the focus
    // elsewhere, as a dialog would.
    close();
    entry.run();
  }
  return (
    <div class="search-menu-row">
      <button type="button" class="menu-item" aria-current={entry.current || undefined} onClick={choose}>
        {typeof Icon === 'string' ? Icon : Icon && <Icon size={16} aria-hidden="true" />}
        <span>
          {entry.label}
          {entry.detail && <small>{entry.detail}</small>}
        </span>
      </button>
      {entry.aside}
    </div>
  );
}

function Entries({ groups, placeholder, noMatch, empty, hint, close }: SearchMenuProps & { close: () => void }) {
  const [typed, setTyped] = useState('');
  const panel = useRef<HTMLDivElement>(null);
  const shown = matching(groups(), typed);
  // A phone's keyboard would cover the entries.
  useLayoutEffect(
    () =>
      panel.current
        ?.querySelector<HTMLElement>(isPhoneLayout.peek() ? 'button' : 'input')
        ?.focus({ preventScroll: true }),
    [],
  );
  function chooseFirst(event: KeyboardEvent) {
    const first = shown[0]?.entries[0];
    // Key presses on the entries' own buttons bubble up to here as well. They are left to the
    // button, or Enter on the third entry would run the first. An empty search box picks nothing.
    if (event.key !== 'Enter' || !typed || !first || !(event.target instanceof HTMLInputElement)) return;
    // Enter would otherwise submit a form that surrounds the menu.
    event.preventDefault();
    close();
    first.run();
  }
  return (
    <div ref={panel} class="menu search-menu" onKeyDown={chooseFirst}>
      <SearchBox value={typed} onInput={setTyped} placeholder={placeholder} />
      {shown.map(({ head, entries }) => (
        <>
          {head && <div class="menu-heading">{head}</div>}
          {entries.map((entry) => (
            <Entry key={entry.label} entry={entry} close={close} />
          ))}
        </>
      ))}
      {shown.length === 0 && <div class="menu-heading">{(!typed && empty) || noMatch}</div>}
      {hint && <div class="menu-heading">{hint}</div>}
    </div>
  );
}

/** A button that opens groups of entries under a search box. */
export function SearchMenu(props: SearchMenuProps) {
  const { id, label, icon } = props;
  const anchor = useRef<HTMLSpanElement>(null);
  const [isOpen, setOpen] = useState(false);
  const isShrunk = props.shrinks && isPhoneLayout.value;

  function close() {
    // Has to come before the panel is removed, since removing the focused element loses the focus.
    // When the person has clicked into something outside the menu, the focus stays there.
    if (document.activeElement?.closest('.search-menu')) anchor.current?.querySelector('button')?.focus();
    setOpen(false);
  }

  // `every` is true for an empty list, so having no groups at all hides the button too. This
  // stands after the hooks, which must run in the same order on each render.
  if (!props.empty && props.groups().every(({ entries }) => entries.length === 0)) return null;
  return (
    <span ref={anchor} class="menu-anchor">
      <Button
        id={id}
        size="small"
        icon={icon}
        aria-label={label}
        aria-expanded={isOpen}
        onClick={() => setOpen(!isOpen)}
      >
        {!isShrunk && label}
        {!isShrunk && <ChevronDown size={14} aria-hidden="true" />}
      </Button>
      {isOpen && (
        <Popover anchor={anchor} align={props.shrinks ? 'end' : 'start'} onClose={close}>
          <Entries {...props} close={close} />
        </Popover>
      )}
    </span>
  );
}
