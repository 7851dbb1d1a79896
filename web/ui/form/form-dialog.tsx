import type { ComponentChildren } from 'preact';
import { toast } from '../feedback/toast.tsx';
import { CancelButton, Dialog, Drawer, type DialogProps } from '../overlay/dialog.tsx';
import { type CloseDialog, openDialog, useCloseGuard } from '../overlay/open-dialog.tsx';
import { type DiscardQuestion, useUnsavedGuard } from '../overlay/unsaved-guard.ts';
import { FormContext } from './form-context.ts';
import { FormGrid, type Columns } from './form-layout.tsx';
import { FormMessage, SubmitButton, type Submittable } from './form.tsx';
import { mayClose } from './save-hold.ts';
import { createForm, type FormOptions, type FormState } from './use-form.ts';

interface FormDialogLook extends Omit<DialogProps, 'onSubmit' | 'footer' | 'children'> {
  /** Two, or one in a small dialog. */
  columns?: Columns;
  /** "Save" unless said. */
  submitLabel?: string;
  busyLabel?: string;
  /** For a form that deletes, voids or rejects. */
  danger?: boolean;
  /** Opens at the side of the window. */
  drawer?: boolean;
  /** The question before unsaved changes are thrown away, in place of the general one. */
  discardMessage?: DiscardQuestion;
  messageId?: string;
}

interface FormDialogProps extends FormDialogLook {
  form: Submittable;
  submitDisabled?: boolean;
  /** Further buttons, between Cancel and the primary one. */
  footer?: ComponentChildren;
  children: ComponentChildren;
}

/** The dialog of a `useForm` form. Show it with `openDialog` and pass its `close` as `onSaved`. */
export function FormDialog({ form, children, ...props }: FormDialogProps) {
  const Frame = props.drawer ? Drawer : Dialog;
  useCloseGuard(() => mayClose(form));
  useUnsavedGuard(() => form.dirty.value, props.discardMessage);

  const footer = (
    <>
      <CancelButton />
      {props.footer}
      <SubmitButton
        of={form}
        variant={props.danger ? 'danger' : 'primary'}
        busyLabel={props.busyLabel}
        disabled={props.submitDisabled}
      >
        {props.submitLabel}
      </SubmitButton>
    </>
  );

  return (
    <Frame {...props} footer={footer} onSubmit={form.submit}>
      <FormContext.Provider value={form}>
        <FormGrid columns={props.columns ?? (props.size === 'small' ? 1 : 2)}>{children}</FormGrid>
      </FormContext.Provider>
      <FormMessage form={form} id={props.messageId} />
    </Frame>
  );
}

interface FormDialogOptions<Values, Saved> extends FormDialogLook, FormOptions<Values, Saved> {
  /**
   * Draws the fields. It is a component: it may use hooks and read signals and resources. `close` leaves the dialog
   * past its question about unsaved changes.
   */
  body: (form: FormState<Values, NoInfer<Saved>>, close: () => void) => ComponentChildren;
  /** The toast after a save. */
  success?: string | ((saved: NoInfer<Saved>, values: Values) => string);
  /** Further buttons, which may close the dialog past its question about unsaved changes. */
  footer?: (close: () => void) => ComponentChildren;
}

/** A whole form in one call. Resolves with what was saved, or with nothing when cancelled. */
export function openFormDialog<Values extends object, Saved>(
  options: FormDialogOptions<Values, Saved>,
): Promise<Saved | undefined> {
  const { body, success, footer, ...look } = options;
  let closeDialog: CloseDialog<Saved>;
  const form = createForm<Values, Saved>({
    ...options,
    onSaved(saved, values, warning) {
      closeDialog(saved);
      if (success) toast(typeof success === 'string' ? success : success(saved, values));
      options.onSaved?.(saved, values, warning);
    },
  });
  const Body = () => <>{body(form, () => closeDialog())}</>;

  return openDialog<Saved>((close) => {
    closeDialog = close;
    return (
      <FormDialog {...look} form={form} footer={footer?.(close)}>
        <Body />
      </FormDialog>
    );
  });
}
