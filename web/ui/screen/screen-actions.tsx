import { Plus, type LucideIcon } from 'lucide-preact';
import { Button, type ButtonProps } from '../actions/button.tsx';
import { Menu, type Action } from '../actions/menu.tsx';
import { present, type OptionalItems } from '../present.ts';
import { isPhoneLayout } from '../theme/phone-layout.ts';

/** Actions under one name, such as "Export": a menu of its own, and on a phone a part of the title's menu. */
export interface ActionGroup {
  label: string;
  icon?: LucideIcon;
  id?: string;
  actions: OptionalItems<Action>;
}

export type ScreenAction = Action | ActionGroup;

export function ActionButton({ action, ...button }: { action: Action } & Omit<ButtonProps, 'action'>) {
  return (
    <Button icon={action.icon} {...button} disabled={action.disabled} title={action.hint} onClick={() => action.run()}>
      {action.label}
    </Button>
  );
}

/** `repeated` is a second one for the pointer: a keyboard and a screen reader have met the first. */
export function MainButton({ action, repeated }: { action: Action; repeated?: boolean }) {
  const icon = action.icon ?? Plus;
  if (repeated) return <ActionButton action={action} icon={icon} tabIndex={-1} aria-hidden="true" />;
  return <ActionButton action={action} icon={icon} variant="primary" />;
}

function menuEntries(entry: ScreenAction, place: number): Action[] {
  if (!('actions' in entry)) return [entry];
  return present(entry.actions).map((action, index) =>
    index === 0 ? { heading: entry.label, ...action, startsGroup: place > 0 } : action,
  );
}

/** Secondary buttons, which a phone folds into one menu. */
export function MoreActions({ actions }: { actions: ScreenAction[] }) {
  if (isPhoneLayout.value) return <Menu variant="secondary" actions={actions.flatMap(menuEntries)} />;
  return (
    <>
      {actions.map((entry) =>
        'actions' in entry ? <Menu key={entry.label} {...entry} /> : <ActionButton key={entry.label} action={entry} />,
      )}
    </>
  );
}
