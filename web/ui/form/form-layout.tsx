import type { ComponentChildren } from 'preact';
import './form.css';

export type Columns = 1 | 2 | 3 | 4;

interface FormGridProps {
  /** On a wide screen; a narrow one always gets a single column. */
  columns?: Columns;
  children: ComponentChildren;
}

/** Lays fields out in columns. Anything else put in it takes a whole row. */
export function FormGrid({ columns = 2, children }: FormGridProps) {
  return (
    <div class="form-grid" data-columns={columns}>
      {children}
    </div>
  );
}

interface FieldSetProps extends FormGridProps {
  legend: string;
  description?: ComponentChildren;
  disabled?: boolean;
  id?: string;
}

/** A titled group of fields. */
export function FieldSet({ legend, description, disabled, id, ...grid }: FieldSetProps) {
  return (
    <fieldset id={id} class="field-set" disabled={disabled}>
      <legend>{legend}</legend>
      {description && <p class="field-hint">{description}</p>}
      <FormGrid {...grid} />
    </fieldset>
  );
}
