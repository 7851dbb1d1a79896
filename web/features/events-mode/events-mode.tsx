/*
 * Keeps the choice between two working modes, Events and Bulk SMS, and draws the top-bar switcher
 * for it. The current mode is read from the address, while the stored id tells `askForMode`
 * whether a choice has been made. Both the switcher and the exported functions change mode through
 * `goToMode`, which stores the choice and, if the mode differs, loads its address.
 */
import { useSignal } from '@preact/signals';
import { ChevronDown, MessageSquareText, PartyPopper } from 'lucide-preact';
import { useRef } from 'preact/hooks';
import { lang } from '#core/language.ts';
import { savesEnd } from '#core/saves/underway.ts';
import { readStored, writeStored } from '#core/storage/storage.ts';
import { Popover } from '#ui/overlay/popover.tsx';
import './events-mode.css';

const MODE_KEY = 'vexla-events-mode';

const EVENTS = {
  id: 'events',
  address: '/solvane/',
  icon: PartyPopper,
  // A function, so the text is looked up at each render and follows the language.
  name: () => lang('Events', 'Matukio'),
  description: () => lang('Guests, contributions, cards and the gate.', 'Waalikwa, michango, kadi na mlangoni.'),
};

const BULK_SMS = {
  id: 'sms',
  address: '/solvane/sms/',
  icon: MessageSquareText,
  name: () => 'Bulk SMS',
  description: () => lang('Your phonebook, groups and campaigns.', 'Anwani zako, makundi na kampeni.'),
};

export const EVENTS_MODES = [EVENTS, BULK_SMS];

/**
 * Whatever lies outside the SMS path counts as Events. The SMS address is the one to test, since
 * `/solvane/` is a prefix of it and would match both.
 */
export const currentMode = () => (location.pathname.startsWith(BULK_SMS.address) ? BULK_SMS : EVENTS);

export function goToMode(id: string): void {
  const mode = EVENTS_MODES.find((one) => one.id === id) ?? EVENTS;
  // Stored even when the mode stays the same, so keeping the current one also counts as an answer.
  writeStored(MODE_KEY, mode.id);
  // Loading another page would cut off saves still under way, so it waits for their end. Comparing
  // by identity works because both sides come from the same two constants.
  if (mode !== currentMode()) void savesEnd().then(() => location.assign(mode.address));
}

/** Signing in forgets the choice, so the question is asked once a session. */
export async function askForMode(): Promise<void> {
  // Imported on demand because the chooser itself imports this module; a static import would close
  // a cycle.
  if (!readStored(MODE_KEY)) await (await import('./mode-chooser.tsx')).showChooser();
}

/** The switcher follows the language by itself, so there is nothing to refresh. */
export const VexlaEventsMode = { go: goToMode, refresh() {} };

export function ModeSwitcher() {
  const button = useRef<HTMLButtonElement>(null);
  const isOpen = useSignal(false);
  const current = currentMode();
  const label = lang('Switch mode (Events / Bulk SMS)', 'Badilisha hali (Matukio / Bulk SMS)');
  const heading = lang('Switch mode', 'Badilisha hali');
  const close = () => (isOpen.value = false);

  function choose(id: string) {
    // Picking the current mode navigates nowhere, so the menu has to be closed here.
    close();
    goToMode(id);
  }

  return (
    <>
      <button
        ref={button}
        type="button"
        class="topbar-button events-mode-button"
        title={label}
        aria-label={label}
        aria-haspopup="menu"
        aria-expanded={isOpen.value}
        onClick={() => (isOpen.value = !isOpen.value)}
      >
        <current.icon size={18} aria-hidden="true" />
        <span class="topbar-wide-only" data-name={current.name()} />
        <ChevronDown size={14} aria-hidden="true" />
      </button>
      {isOpen.value && (
        <Popover anchor={button} onClose={close} align="start" class="events-mode-menu">
          <p class="muted">{heading}</p>
          <div role="menu" aria-label={heading}>
            {EVENTS_MODES.map((mode) => (
              <button
                key={mode.id}
                ref={mode === current ? focusRow : undefined}
                type="button"
                role="menuitemradio"
                aria-checked={mode === current}
                onClick={() => choose(mode.id)}
              >
                <mode.icon size={20} aria-hidden="true" />
                <span>
                  <strong>{mode.name()}</strong>
                  <small class="muted">{mode.description()}</small>
                </span>
                {mode === current && '✓'}
              </button>
            ))}
          </div>
        </Popover>
      )}
    </>
  );
}

/**
 * Serves as a ref, so it gets the row when it mounts and null when it goes. It has to be a stable
 * function: one written inline would run again at each render and pull the focus back to this row.
 */
function focusRow(row: HTMLButtonElement | null): void {
  requestAnimationFrame(() => row?.focus({ preventScroll: true }));
}
