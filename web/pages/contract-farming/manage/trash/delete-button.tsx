import { Trash2 } from 'lucide-preact';
import type { ComponentChildren } from 'preact';
import { Button } from '#ui/actions/button.tsx';
import { useDialog } from '#ui/overlay/open-dialog.tsx';
import { Row } from '#ui/screen/layout.tsx';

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
