import { Check, ChevronDown, Ellipsis, type LucideIcon } from 'lucide-preact';
import { useLayoutEffect, useRef, useState } from 'preact/hooks';
import { lang } from '#core/language.ts';
import { moveFocusByArrow } from '../arrow-keys.ts';
import { classNames } from '../class-names.ts';
import { Popover } from '../overlay/popover.tsx';
import { present, type OptionalItems } from '../present.ts';
import { Button, IconButton, type ButtonProps } from './button.tsx';
import { useSingleRun } from './use-single-run.ts';
import './menu.css';

/** Something the user can do: an entry of a menu, a row or a bulk bar. */
export interface Action {
  label: string;
  run: () => unknown;
  icon?: LucideIcon;
  danger?: boolean;
  disabled?: boolean;
  /** Dimmed like a disabled one, but still run, so that it can say why it may not go ahead. */
  blocked?: boolean;
  /** A tooltip, such as why it is disabled. */
  hint?: string;
  /** Marks the current choice of a menu of choices. */
  checked?: boolean;
  /** Draws a line above it in a menu. */
  startsGroup?: boolean;
  /** Stands above it in a menu, and names the entries up to the next one. */
  heading?: string;
}

interface MenuListProps {
  actions: Action[];
  onChoose: (action: Action) => void;
  onLeave: () => void;
}

export function MenuList({ actions, onChoose, onLeave }: MenuListProps) {
  const list = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => list.current?.querySelector<HTMLElement>('button:enabled')?.focus({ preventScroll: true }), []);

  function handleKey(event: KeyboardEvent) {
    if (event.key === 'Tab') onLeave();
    else moveFocusByArrow(event, 'vertical');
  }

  return (
    <div ref={list} class="menu" role="menu" onKeyDown={handleKey}>
      {actions.map((action) => (
        <>
          {action.startsGroup && <hr />}
          {action.heading && (
            <div class="menu-heading" role="presentation">
              {action.heading}
            </div>
          )}
          <button
            type="button"
            role={action.checked === undefined ? 'menuitem' : 'menuitemradio'}
            aria-checked={action.checked}
            class={classNames('menu-item', action.danger && 'menu-item-danger')}
            disabled={action.disabled}
            title={action.hint}
            onClick={() => onChoose(action)}
          >
            {action.icon && <action.icon size={16} aria-hidden="true" />}
            <span>{action.label}</span>
            {action.checked && <Check size={16} aria-hidden="true" />}
          </button>
        </>
      ))}
    </div>
  );
}

interface MenuProps extends Pick<ButtonProps, 'variant' | 'size' | 'icon' | 'disabled' | 'id'> {
  actions: OptionalItems<Action>;
  /** The button's words. Without them it is a "More actions" button of three dots. */
  label?: string;
  /** Shows only the icon, with the label as its tooltip. */
  iconOnly?: boolean;
}

/** A button that opens a list of actions. It is busy until the chosen one has finished. */
export function Menu({ actions, label, iconOnly, ...look }: MenuProps) {
  const anchor = useRef<HTMLSpanElement>(null);
  const [isOpen, setOpen] = useState(false);
  const { running, run } = useSingleRun();
  const offered = present(actions);
  if (offered.length === 0) return null;

  function close() {
    if (document.activeElement?.closest('.menu')) anchor.current?.querySelector('button')?.focus();
    setOpen(false);
  }

  function choose(action: Action) {
    close();
    void run(action.run);
  }

  const trigger: ButtonProps = {
    ...look,
    busy: running,
    'aria-haspopup': 'menu',
    'aria-expanded': isOpen,
    onClick: () => setOpen(!isOpen),
  };

  return (
    <span ref={anchor} class="menu-anchor">
      {label && !iconOnly ? (
        <Button {...trigger}>
          {label}
          <ChevronDown size={14} aria-hidden="true" />
        </Button>
      ) : (
        <IconButton {...trigger} icon={look.icon ?? Ellipsis} label={label ?? lang('More actions', 'Vitendo zaidi')} />
      )}
      {isOpen && (
        <Popover anchor={anchor} align="end" onClose={close}>
          <MenuList actions={offered} onChoose={choose} onLeave={close} />
        </Popover>
      )}
    </span>
  );
}
