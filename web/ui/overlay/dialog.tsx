import { X } from 'lucide-preact';
import type { ComponentChildren } from 'preact';
import { lang } from '#core/language.ts';
import { Button, IconButton } from '../actions/button.tsx';
import { classNames } from '../class-names.ts';
import { WORDS } from '../common-words.ts';
import { useUniqueId } from '../use-unique-id.ts';
import { useCloseGuard, useDialog } from './open-dialog.tsx';
import './dialog.css';

export interface DialogProps {
  title: string;
  description?: ComponentChildren;
  /** 420, 560, 780 or 1120 px wide, or the whole window. */
  size?: 'small' | 'medium' | 'large' | 'wide' | 'full';
  /** Beside the title: a badge, a print button. */
  actions?: ComponentChildren;
  /** Buttons, the primary one last. They stay in view while the body scrolls. */
  footer?: ComponentChildren;
  /** Makes body and footer one form, so that Enter and a submit button call this. */
  onSubmit?: () => unknown;
  /** False takes away the close button, Escape and the click outside. */
  dismissible?: boolean;
  /** False when a click outside is more likely a slip than a wish to close. */
  closesOutside?: boolean;
  /** What the close button does, when that is more than closing. */
  closeLabel?: string;
  /** No padding round the body, for a table or a preview that runs to the edges. */
  flush?: boolean;
  id?: string;
  class?: string;
  children?: ComponentChildren;
}

function Panel({ placement, ...props }: DialogProps & { placement: 'centre' | 'side' }) {
  const { size = 'medium', dismissible = true, closesOutside = true, onSubmit } = props;
  const { dismiss } = useDialog();
  const titleId = useUniqueId();
  useCloseGuard(() => dismissible);

  function submit(event: Event) {
    event.preventDefault();
    onSubmit?.();
  }

  const content = (
    <>
      {/* The body is a tab stop so that a long text without controls can be scrolled by keyboard. */}
      <div class={classNames('dialog-body', props.flush && 'dialog-flush')} tabIndex={0}>
        {props.children}
      </div>
      {props.footer && <div class="dialog-footer">{props.footer}</div>}
    </>
  );

  return (
    <div class={`dialog-frame dialog-${placement}`}>
      <div
        class="dialog-backdrop"
        aria-hidden="true"
        onClick={(event) => closesOutside && event.detail < 2 && dismiss()}
      />
      <div
        id={props.id}
        class={classNames('dialog', `dialog-${size}`, props.class)}
        role="dialog"
        aria-modal="true"
        aria-labelledby={titleId}
        tabIndex={-1}
      >
        <div class="dialog-header">
          <div class="dialog-heading">
            <h2 id={titleId}>{props.title}</h2>
            {props.description && <div class="dialog-description">{props.description}</div>}
          </div>
          {props.actions && <div class="dialog-actions">{props.actions}</div>}
          {dismissible && (
            <IconButton
              class="dialog-close"
              icon={X}
              size="small"
              label={props.closeLabel ?? lang('Close dialog', 'Funga dirisha')}
              onClick={dismiss}
            />
          )}
        </div>
        {onSubmit ? (
          <form class="dialog-form" noValidate onSubmit={submit}>
            {content}
          </form>
        ) : (
          content
        )}
      </div>
    </div>
  );
}

/** A box in the middle of the window; a bottom sheet on phones. Show it with `openDialog`. */
export function Dialog(props: DialogProps) {
  return <Panel {...props} placement="centre" />;
}

/** A full-height panel at the right; the whole screen on phones. Show it with `openDialog`. */
export function Drawer(props: DialogProps) {
  return <Panel {...props} placement="side" />;
}

/** Dismisses the surrounding dialog. Reads "Cancel" unless given other words. */
export function CancelButton({ children, urgent }: { children?: ComponentChildren; urgent?: boolean }) {
  const { dismiss } = useDialog();
  return (
    <Button variant={urgent ? 'danger' : 'secondary'} onClick={dismiss}>
      {children ?? WORDS.cancel()}
    </Button>
  );
}
