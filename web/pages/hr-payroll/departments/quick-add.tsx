/*
 * Lets a name be typed, checked against the names already listed, posted and announced, with the
 * box left open for the next one. The caller supplies the address, the list to check against and
 * the wording, so one component serves both catalogues.
 */
import { isSameName } from '#contract/name-key.ts';
import type { FailureWording } from '#core/requests/request.ts';
import type { Resource } from '#core/requests/resource.ts';
import { hrData } from '#features/hr/hr-data.ts';
import { WORDS } from '#ui/common-words.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { Form, SubmitButton } from '#ui/form/form.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { useForm } from '#ui/form/use-form.ts';

interface QuickAddProps {
  id: string;
  address: 'POST /hr-payroll/departments' | 'POST /hr-payroll/job-titles';
  catalogue: Pick<Resource<readonly { name: string }[]>, 'data'>;
  words: { prompt: string; taken: string; failure: FailureWording; added: (name: string) => string };
}

/** A box that adds a department or a job title by its name alone. */
export function QuickAdd({ id, address, catalogue, words }: QuickAddProps) {
  const form = useForm({
    initial: { name: '' },
    // A blank name is refused before duplicates are looked for. While the catalogue has not loaded
    // there is nothing to compare with, so the name passes this check and goes to the server.
    validate({ name }) {
      if (!name.trim()) return { name: words.prompt };
      return { name: catalogue.data?.some((entry) => isSameName(entry.name, name)) && words.taken };
    },
    submit: ({ name }) => hrData.call(address, { body: { name: name.trim() } }),
    failure: words.failure,
    staysOpen: true,
    // The name is trimmed as in the request, so the message shows what was sent.
    onSaved(_saved, { name }) {
      toast(words.added(name.trim()));
      // The next name may have been typed by now.
      if (!form.dirty.value) form.reset({ name: '' });
    },
  });
  const add = (
    <SubmitButton of={form} variant="ghost" size="small">
      {WORDS.add()}
    </SubmitButton>
  );
  return (
    <Form form={form} columns={1} footer={null}>
      <TextField id={id} aria-label={words.prompt} placeholder={words.prompt} field={form.fields.name} suffix={add} />
    </Form>
  );
}
