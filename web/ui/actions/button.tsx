import { Check, type LucideIcon } from 'lucide-preact';
import type { ButtonHTMLAttributes, ComponentChildren, TargetedMouseEvent } from 'preact';
import { useEffect, useState } from 'preact/hooks';
import { lang } from '#core/language.ts';
import { classNames } from '../class-names.ts';
import { Spinner } from '../feedback/spinner.tsx';
import { useSingleRun } from './use-single-run.ts';
import './button.css';

const SAVED_SHOWN_MS = 1600;

interface ButtonLook {
  /** `secondary` unless said. A view has one `primary` button. */
  variant?: 'primary' | 'secondary' | 'ghost' | 'danger' | 'link';
  size?: 'small' | 'medium' | 'large';
  icon?: LucideIcon;
  fullWidth?: boolean;
  class?: string;
  children?: ComponentChildren;
}

type NativeProps = Omit<ButtonHTMLAttributes, keyof ButtonLook | 'onClick'>;

export interface ButtonProps extends ButtonLook, NativeProps {
  /** While a promise that it returns is pending, the button is busy and ignores clicks. */
  onClick?: (event: TargetedMouseEvent<HTMLButtonElement>) => unknown;
  /** For a button whose work is run elsewhere, such as a form's submit button. */
  busy?: boolean;
  busyLabel?: string;
  saved?: boolean;
  /** When given, shown for a moment after `onClick` resolves to `true` or `{ ok: true }`. */
  savedLabel?: string;
}

function lookClass({ variant = 'secondary', size = 'medium', ...look }: ButtonLook): string {
  return classNames('button', `button-${variant}`, `button-${size}`, look.fullWidth && 'button-full-width', look.class);
}

function succeeded(outcome: unknown): boolean {
  if (typeof outcome !== 'object' || outcome === null) return outcome === true;
  return 'ok' in outcome && outcome.ok === true;
}

export function Button({
  variant,
  size,
  icon,
  fullWidth,
  class: className,
  onClick,
  busy = false,
  busyLabel,
  saved = false,
  savedLabel,
  children,
  ...native
}: ButtonProps) {
  const { running, run } = useSingleRun();
  const [justSaved, setJustSaved] = useState(false);
  const isBusy = busy || running;
  const isSaved = !isBusy && (saved || justSaved);
  const Icon = isSaved ? Check : icon;

  useEffect(() => {
    if (!justSaved) return undefined;
    const timer = setTimeout(() => setJustSaved(false), SAVED_SHOWN_MS);
    return () => clearTimeout(timer);
  }, [justSaved]);

  async function handleClick(event: TargetedMouseEvent<HTMLButtonElement>) {
    // A busy button keeps its focus, so it is not disabled and must refuse a submit itself.
    if (isBusy) return event.preventDefault();
    const outcome = await run(() => onClick?.(event));
    if (savedLabel) setJustSaved(succeeded(outcome));
  }

  function label() {
    if (isBusy) return busyLabel ?? children;
    if (isSaved) return savedLabel ?? lang('Saved', 'Imehifadhiwa');
    return children;
  }

  return (
    <button
      type="button"
      aria-disabled={isBusy || undefined}
      aria-busy={isBusy || undefined}
      {...native}
      class={lookClass({ variant, size, fullWidth, class: className })}
      onClick={(event) => void handleClick(event)}
    >
      {isBusy && <Spinner />}
      {Icon && <Icon class="button-icon" size={16} aria-hidden="true" />}
      {label()}
    </button>
  );
}

interface IconButtonProps extends Omit<ButtonProps, 'children'> {
  icon: LucideIcon;
  /** The tooltip and the accessible name. */
  label: string;
}

export function IconButton({ label, variant = 'ghost', ...props }: IconButtonProps) {
  return (
    <Button
      aria-label={label}
      title={label}
      {...props}
      variant={variant}
      class={classNames('button-icon-only', props.class)}
    />
  );
}

interface LinkButtonProps extends ButtonLook {
  href: string;
  newTab?: boolean;
  id?: string;
  /** Runs beside following the link. */
  onClick?: () => unknown;
}

/** A link that looks like a button. */
export function LinkButton({ href, newTab, id, onClick, icon: Icon, children, ...look }: LinkButtonProps) {
  const target = newTab ? { target: '_blank', rel: 'noopener noreferrer' } : {};
  return (
    <a id={id} href={href} class={lookClass(look)} onClick={onClick} {...target}>
      {Icon && <Icon class="button-icon" size={16} aria-hidden="true" />}
      {children}
    </a>
  );
}
