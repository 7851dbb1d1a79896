/*
 * Wraps a form in a titled card with its submit button at the foot, and guards its unsaved input.
 * The caller creates the form and keeps its values, checks and submission; this component only
 * reads its state.
 */
import type { ComponentChildren } from 'preact';
import { Card } from '#ui/display/card.tsx';
import type { Columns } from '#ui/form/form-layout.tsx';
import { Form, SubmitButton, type Submittable } from '#ui/form/form.tsx';
import { useUnsavedGuard } from '#ui/overlay/unsaved-guard.ts';
import { Row } from '#ui/screen/layout.tsx';

interface FormCardProps {
  title: string;
  form: Submittable;
  submitLabel: string;
  columns?: Columns;
  children: ComponentChildren;
}

export function FormCard({ title, form, submitLabel, columns = 3, children }: FormCardProps) {
  // Passed as a function so that the guard reads the current dirty value when it asks, not the one
  // from this render.
  useUnsavedGuard(() => form.dirty.value);
  const submit = (
    <Row justify="end">
      <SubmitButton of={form}>{submitLabel}</SubmitButton>
    </Row>
  );
  return (
    <Card title={title}>
      <Form form={form} columns={columns} footer={submit}>
        {children}
      </Form>
    </Card>
  );
}
