/*
 * Renders a gallery of form fields inside one card, with a button that opens a second form in a
 * dialog. The inline form takes its starting values from one object and hands each control its own
 * entry from `fields`; the allowance total and the HTML preview read the same state as they
 * render, so they follow what is typed. The dialog form is separate and goes through validation,
 * submission and a success message. Both submit handlers build their result locally with `succeed`
 * or `fail` and send no request themselves.
 */
import { Banknote, Smartphone } from 'lucide-preact';
import { today } from '#contract/calendar-day.ts';
import { sumBy } from '#contract/money.ts';
import { formatMoney } from '#core/money.ts';
import { fail, succeed } from '#core/requests/request.ts';
import { Button } from '#ui/actions/button.tsx';
import { Card } from '#ui/display/card.tsx';
import { SafeHtml } from '#ui/display/safe-html.tsx';
import { CheckboxGroupField, RadioField } from '#ui/form/choice-field.tsx';
import { ColourField } from '#ui/form/colour/colour-field.tsx';
import { DateField, DateTimeField, MonthField, TimeField } from '#ui/form/date-field.tsx';
import { FileField } from '#ui/form/files/file-field.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { FieldSet } from '#ui/form/form-layout.tsx';
import { Form } from '#ui/form/form.tsx';
import { MoneyField, NumberField, PercentField } from '#ui/form/number-field.tsx';
import { PickerField } from '#ui/form/picker-field.tsx';
import { ArticleField } from '#ui/form/rich-text/article-field.tsx';
import { RichTextField } from '#ui/form/rich-text/rich-text-field.tsx';
import { RowsField } from '#ui/form/rows-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TagsField } from '#ui/form/tags-field.tsx';
import { PasswordField, TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { CheckboxField, SwitchField } from '#ui/form/tick-field.tsx';
import { useForm } from '#ui/form/use-form.ts';

/**
 * The form stores `value`, not the label. The dialog starts `employeeId` at '', which matches
 * neither entry, so nobody is chosen until the user picks.
 */
const EMPLOYEES = [
  { value: 'e1', label: 'Asha Mwinyi', sub: 'Accounts' },
  { value: 'e2', label: 'Juma Mrisho', sub: 'Stores' },
];

/**
 * The starting values are built inside the call, so `today()` is read at each click. A page left
 * open past midnight still offers the current day.
 */
function logTime() {
  return openFormDialog({
    title: 'Log time',
    initial: { employeeId: '', date: today(), project: '', hours: 0, billable: true },
    // Gives `false` up to and including 24 and the message above it: 24 passes, 24.5 is refused.
    // The lower bound is not tested here; it is set on the field through `min`.
    validate: ({ hours }) => ({ hours: hours > 24 && 'A day has 24 hours.' }),
    // Stands for a refusal that comes from submitting rather than from `validate`. The match is
    // exact, so "Closed" fails while "closed" goes through. An accepted entry is passed on whole,
    // because the success message needs its hours and date.
    submit: (entry) => (entry.project === 'Closed' ? fail('That project is closed.') : succeed(entry)),
    success: (entry) => `${entry.hours} hours logged on ${entry.date}`,
    body: ({ fields }) => (
      <>
        <PickerField field={fields.employeeId} label="Employee" options={EMPLOYEES} required />
        <DateField field={fields.date} label="Date" required />
        <TextField field={fields.project} label="Project" hint="“Closed” is refused." required />
        <NumberField field={fields.hours} label="Hours" min={0} required />
        <CheckboxField field={fields.billable} label="Billable" />
      </>
    ),
  });
}

function EveryField() {
  // The keys here become the entries of `fields`, so a new control needs a starting value first.
  // Field types are inferred from these values, which is why two of them are typed by hand: a bare
  // `null` would not tell that `leaveDays` can hold a number, and an untyped empty array would not
  // tell that `files` holds `File` objects.
  const form = useForm({
    initial: {
      name: 'Neema Mushi',
      email: '',
      password: '',
      notes: '',
      salary: 1_250_000.5,
      pension: 10,
      leaveDays: null as number | null,
      hiredOn: today(),
      shiftStart: '08:00',
      firstPayroll: '',
      interviewAt: '',
      contract: 'Permanent',
      payment: 'bank',
      days: ['Mon', 'Tue'],
      skills: ['Forklift'],
      active: true,
      colour: '#2160d8',
      files: new Array<File>(),
      instructions: '<p>Pay to <b>CRDB</b> <span style="color:green">0150 2233 4455</span></p>',
      duties: '',
      allowances: [{ name: 'Transport', amount: 80_000 }],
    },
    submit: succeed,
  });
  const { fields } = form;

  // The allowance footer is recomputed from the current rows on each render. It starts at 80,000
  // from the single Transport row, and a row added through `newRow` brings 0, so the total moves
  // once an amount is entered.
  return (
    <Form form={form}>
      <FieldSet legend="Texts" columns={3}>
        <TextField field={fields.name} label="Full name" required />
        <TextField field={fields.email} label="Email" type="email" hint="Payslips go here." />
        <PasswordField field={fields.password} label="Password" />
        <TextAreaField field={fields.notes} label="Notes" rows={2} />
      </FieldSet>
      <FieldSet legend="Figures and dates" columns={4}>
        <MoneyField field={fields.salary} label="Salary" />
        <PercentField field={fields.pension} label="Pension" />
        <NumberField field={fields.leaveDays} label="Leave days" nullable whole />
        <DateField field={fields.hiredOn} label="Hired on" />
        <TimeField field={fields.shiftStart} label="Shift starts" />
        <MonthField field={fields.firstPayroll} label="First payroll" />
        <DateTimeField field={fields.interviewAt} label="Interview" />
      </FieldSet>
      <FieldSet legend="Choices" columns={3}>
        <SelectField field={fields.contract} label="Contract" options={['Permanent', 'Fixed term', 'Casual']} />
        <TagsField field={fields.skills} label="Skills" />
        <ColourField field={fields.colour} label="Badge" swatches={['#2160d8', '#22b378', '#dc9d28']} />
        <RadioField
          field={fields.payment}
          label="Paid by"
          layout="cards"
          options={[
            { value: 'bank', label: 'Bank', sub: 'Arrives the next day', icon: Banknote },
            { value: 'mobile', label: 'Mobile money', sub: 'Arrives at once', icon: Smartphone },
          ]}
        />
        <CheckboxGroupField field={fields.days} label="Working days" options={['Mon', 'Tue', 'Wed', 'Thu', 'Fri']} />
        <SwitchField field={fields.active} label="On the payroll" hint="Included in the next run." wide />
      </FieldSet>
      <FieldSet legend="Larger fields">
        <RowsField
          field={fields.allowances}
          label="Allowances"
          reorder
          newRow={() => ({ name: '', amount: 0 })}
          footer={formatMoney(sumBy(fields.allowances.value, (row) => row.amount))}
          columns={[
            {
              header: 'Name',
              width: '2fr',
              // In `cell`, `row.name` is a field to bind a control to, not a string. The footer
              // above works on `fields.allowances.value` instead, where `row.amount` is a plain
              // number that can be summed.
              cell: (row) => <TextField field={row.name} aria-label="Allowance" required />,
            },
            { header: 'Amount', align: 'end', cell: (row) => <MoneyField field={row.amount} aria-label="Amount" /> },
          ]}
        />
        <FileField
          field={fields.files}
          label="Documents"
          accept=".pdf,image/*"
          maxMegabytes={5}
          note="PDF or picture"
          multiple
        />
        <RichTextField field={fields.instructions} label="Payment instructions" wide={false} />
        <ArticleField field={fields.duties} label="Duties" placeholder="What the job involves" wide={false} />
        <SafeHtml id="stored-instructions" html={fields.instructions.value} />
      </FieldSet>
    </Form>
  );
}

/**
 * `logTime` is handed over as the click handler itself; it declares no parameters, so the click
 * event is ignored.
 */
export function Showcase() {
  return (
    <Card title="Every kind of field" actions={<Button onClick={logTime}>Open a form dialog</Button>}>
      <EveryField />
    </Card>
  );
}
