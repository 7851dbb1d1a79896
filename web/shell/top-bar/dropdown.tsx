/*
 * Draws a top bar button and the panel that hangs from it. A click awaits `load` through
 * `onDemand` and keeps the resulting component in a signal; the panel is open exactly while that
 * signal holds one. `PanelFrame` then takes the focus and handles Tab, and the panel gets a
 * `close` that hands the focus back to the button.
 */
import { useSignal } from '@preact/signals';
import type { ComponentChildren, ComponentType } from 'preact';
import { useLayoutEffect, useRef } from 'preact/hooks';
import { classNames } from '#ui/class-names.ts';
import { trapTab } from '#ui/overlay/focus.ts';
import { Popover } from '#ui/overlay/popover.tsx';
import { onDemand } from '../on-demand.ts';

export interface PanelProps {
  close: () => void;
}

interface DropdownProps {
  /** The accessible name and tooltip of the button, and the name of its panel. */
  label: string;
  load: () => Promise<ComponentType<PanelProps>>;
  align?: 'start' | 'end';
  id?: string;
  panelId?: string;
  class?: string;
  children: ComponentChildren;
}

function PanelFrame({ id, label, children }: { id: string | undefined; label: string; children: ComponentChildren }) {
  const frame = useRef<HTMLDivElement>(null);

  useLayoutEffect(() => {
    // No field takes the focus on a touch screen, where the keyboard would cover the list.
    const wantsField = !matchMedia('(max-width: 640px), (pointer: coarse)').matches;
    const field = wantsField ? frame.current?.querySelector<HTMLElement>('[type="search"]') : null;
    // Without a search field the frame itself takes the focus, which its `tabIndex` of -1 allows,
    // so keys are heard inside the panel.
    (field ?? frame.current)?.focus({ preventScroll: true });
  }, []);

  return (
    <div
      id={id}
      ref={frame}
      class="topbar-panel"
      role="dialog"
      aria-label={label}
      tabIndex={-1}
      onKeyDown={(event) => event.key === 'Tab' && trapTab(event, event.currentTarget)}
    >
      {children}
    </div>
  );
}

/** A button of the top bar whose panel loads on first use. */
export function Dropdown({ label, load, align = 'end', id, panelId, class: className, children }: DropdownProps) {
  const anchor = useRef<HTMLButtonElement>(null);
  const shown = useSignal<{ Panel: ComponentType<PanelProps> }>();
  const Panel = shown.value?.Panel;
  const close = () => (shown.value = undefined);

  async function toggle() {
    // An open panel closes without loading again. A load that gives nothing leaves `shown`
    // undefined, so the panel stays shut.
    const loaded = Panel ? undefined : await onDemand(load());
    shown.value = loaded && { Panel: loaded };
  }

  // Moves the focus before the panel is removed, so that it is not lost with the element that held
  // it. The popover gets the plain `close`, which leaves the focus alone.
  function closeToButton() {
    anchor.current?.focus();
    close();
  }

  return (
    <>
      <button
        type="button"
        id={id}
        ref={anchor}
        class={classNames('topbar-button', className)}
        title={label}
        aria-label={label}
        aria-haspopup="dialog"
        aria-expanded={Panel !== undefined}
        onClick={() => void toggle()}
      >
        {children}
      </button>
      {Panel && (
        <Popover anchor={anchor} align={align} onClose={close}>
          <PanelFrame id={panelId} label={label}>
            <Panel close={closeToButton} />
          </PanelFrame>
        </Popover>
      )}
    </>
  );
}
