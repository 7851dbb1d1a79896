/*
 * Draws actions as a row of buttons, and hands those beyond `inline` to a `Menu` at the end. Each
 * button returns what its action's `run` returns, so it stays busy while a promise is pending.
 */
import { classNames } from '../class-names.ts';
import { present, type OptionalItems } from '../present.ts';
import { Button, type ButtonProps } from './button.tsx';
import { Menu, type Action } from './menu.tsx';
import './action-buttons.css';

interface ActionButtonsProps extends Pick<ButtonProps, 'variant' | 'size'> {
  actions: OptionalItems<Action>;
  /** How many stand as buttons; the rest go into a menu. */
  inline?: number;
}

export function ActionButtons({
  actions,
  inline = Infinity,
  variant = 'secondary',
  size = 'small',
}: ActionButtonsProps) {
  // Split after `present`, so `inline` counts only what that returns. With `inline` at 2, five
  // actions give two buttons and a menu of three; by default the menu's share is empty and it
  // draws nothing.
  const offered = present(actions);
  return (
    <div class="action-buttons">
      {offered.slice(0, inline).map((action) => (
        <Button
          key={action.label}
          class={classNames('action-button', action.danger && 'action-button-danger')}
          variant={variant}
          size={size}
          icon={variant === 'ghost' ? undefined : action.icon}
          disabled={action.disabled}
          {...(action.blocked && { 'aria-disabled': true })}
          title={action.hint}
          onClick={() => action.run()}
        >
          {action.label}
        </Button>
      ))}
      <Menu actions={offered.slice(inline)} variant={variant} size={size} />
    </div>
  );
}
