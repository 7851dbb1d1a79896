/*
 * Shows a one-field form as a section of the frame page, to try a form there without a server.
 */
import { succeed } from '#core/requests/request.ts';
import { Form } from '#ui/form/form.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { Screen } from '#ui/screen/screen.tsx';

export function View() {
  // Passing succeed as the submit step makes saving succeed without any request.
  const form = useForm({ initial: { lender: '' }, submit: succeed });
  return (
    <Screen title="A section with a form" narrow>
      <Form form={form}>
        <TextField field={form.fields.lender} label="Lender" />
      </Form>
    </Screen>
  );
}
