import { Trash2 } from 'lucide-preact';
import type { ComponentChildren } from 'preact';
import { Button } from '#ui/button.tsx';
import { Row } from '#ui/layout.tsx';
import { useDialog } from '#ui/overlay/open-dialog.tsx';

interface DeleteButtonProps {
  form: { reset: () => void };
  /** Answers whether the record went to the trash. */
  remove: () => Promise<boolean>;
  children: ComponentChildren;
}

/** For an edit form, which closes once its record has gone. */
export function DeleteButton({ form, remove, children }: DeleteButtonProps) {
  const { dismiss } = useDialog();

  async function removeAndClose() {
    if (!(await remove())) return;
    form.reset();
    dismiss();
  }

  return (
    <Row class="is-wide">
      <Button icon={Trash2} size="small" onClick={removeAndClose}>
        {children}
      </Button>
    </Row>
  );
}
