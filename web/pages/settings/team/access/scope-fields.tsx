/*
 * Draws the limits on which branches and which shops or warehouses a member may use. scopeBlocks
 * works out from the form's values and the choices which of the two blocks apply and what each
 * contains; ScopeFields adds the wording and the form fields, and ScopeField draws the controls.
 * What is shown as scoped, listed and default is read from the block, while edits are written to
 * the fields.
 */
import { isAdminRole } from '#contract/company/role-modules.ts';
import { lang } from '#core/language.ts';
import { CheckboxGroupField, RadioField } from '#ui/form/choice-field.tsx';
import type { Field } from '#ui/form/field.ts';
import { SelectField } from '#ui/form/select-field.tsx';
import { type ScopeBlock, scopeBlocks, type ScopeMode, tickedApps } from './access-values.ts';
import type { AccessProps } from './apps-field.tsx';

/**
 * `block` is the derived state to read from; `mode`, `ids` and `primary` are the form fields that
 * take the edits.
 */
interface ScopeFieldProps {
  block: ScopeBlock;
  mode: Field<ScopeMode>;
  ids: Field<string[]>;
  primary: Field<string>;
  disabled: boolean;
  texts: Record<'title' | 'all' | 'specific' | 'primary', string>;
  /** What the scope doesn't limit. */
  hint?: string | undefined;
}

function ScopeField({ block, mode, ids, primary, disabled, texts, hint }: ScopeFieldProps) {
  const modes = [
    { value: 'all', label: texts.all },
    { value: 'scoped', label: texts.specific },
  ] as const;
  // The controls build on one another: the ticks appear once the block is scoped, and the default
  // select once something is ticked. The select offers only ticked entries, so options A, B and C
  // with ids A and C give A and C.
  return (
    <>
      <RadioField wide field={mode} label={texts.title} disabled={disabled} options={modes} hint={hint} />
      {block.scoped && (
        <CheckboxGroupField layout="grid" field={ids} aria-label={texts.specific} options={block.options} />
      )}
      {block.scoped && block.ids.length > 0 && (
        <SelectField
          value={block.primaryId}
          onChange={(id) => (primary.value = id)}
          label={texts.primary}
          options={block.options.filter(({ value }) => block.ids.includes(value))}
        />
      )}
    </>
  );
}

export function ScopeFields({ fields, values, choices }: AccessProps) {
  // Either block can be absent, and then its whole group of controls is left out.
  const { branch, warehouse } = scopeBlocks(values, choices);
  const disabled = isAdminRole(values.role);
  // Used only for the hint on a scoped branch block; with all branches open, there is no limit for
  // it to qualify.
  const hasHr = tickedApps(values, choices).some(({ key }) => key === 'hr_payroll');
  return (
    <>
      {branch && (
        <ScopeField
          block={branch}
          mode={fields.branchMode}
          ids={fields.branchIds}
          primary={fields.primaryBranchId}
          disabled={disabled}
          texts={{
            title: lang('Branches', 'Matawi'),
            all: lang('All branches', 'Matawi yote'),
            specific: lang('Specific branches', 'Matawi maalum'),
            primary: lang('Default branch', 'Tawi la msingi'),
          }}
          hint={
            branch.scoped && hasHr
              ? lang(
                  'HR shows all staff and their pay, whatever the branch.',
                  'HR inaonyesha wafanyakazi wote na mishahara yao, bila kujali tawi.',
                )
              : undefined
          }
        />
      )}
      {warehouse && (
        <ScopeField
          block={warehouse}
          mode={fields.warehouseMode}
          ids={fields.warehouseIds}
          primary={fields.primaryWarehouseId}
          disabled={disabled}
          texts={{
            title: lang('Shops & warehouses', 'Maduka na maghala'),
            all: lang('All locations', 'Maeneo yote'),
            specific: lang('Specific locations', 'Maeneo maalum'),
            primary: lang('Default location', 'Eneo la msingi'),
          }}
        />
      )}
    </>
  );
}
