import type { ComponentChildren, Ref } from 'preact';
import { BASE_CURRENCY, MAX_AMOUNT } from '#contract/money.ts';
import { lang } from '#core/language.ts';
import { FieldFrame, InputBox } from './field-frame.tsx';
import type { Binding } from './field.ts';
import type { TypingProps } from './text-field.tsx';
import type { FieldProps } from './use-control.ts';
import { useParsedControl } from './use-parsed-control.ts';

/** An empty box is 0, or with `nullable` it is null: "not set". */
type NumberBinding = ({ nullable?: false } & Binding<number>) | ({ nullable: true } & Binding<number | null>);

interface NumberRules {
  min?: number;
  max?: number;
  whole?: boolean;
}

type NumberFieldProps = FieldProps &
  TypingProps &
  NumberBinding &
  NumberRules & {
    prefix?: ComponentChildren;
    suffix?: ComponentChildren;
    /** Without thousands separators, for years and codes. */
    ungrouped?: boolean;
    /** Decimals to pad a fraction to. Nothing is ever rounded away. */
    decimals?: number;
    inputRef?: Ref<HTMLInputElement>;
  };

function parseNumber(text: string): number | undefined {
  const compact = text.replace(/\s/g, '');
  // Commas only ever separate thousands, so one after the point is a mistake.
  if (!/^[-+]?(\d[\d,]*\.?\d*|\.\d+)$/.test(compact)) return undefined;
  return Number(compact.replaceAll(',', ''));
}

function numberProblem(value: number, { min, max, whole }: NumberRules): string | undefined {
  if (whole && !Number.isInteger(value)) return lang('Enter a whole number.', 'Weka namba kamili.');
  if (min !== undefined && value < min) {
    return lang(`Enter ${min} or more.`, `Weka ${min} au zaidi.`);
  }
  if (max !== undefined && value > max) {
    return lang(`Enter ${max} or less.`, `Weka ${max} au chini yake.`);
  }
  if (Math.abs(value) > MAX_AMOUNT) return lang('This number is too large.', 'Namba hii ni kubwa mno.');
  return undefined;
}

export function NumberField(props: NumberFieldProps) {
  const empty = props.nullable ? null : 0;
  const { control, inputAttributes } = useParsedControl<number | null>(
    {
      ...props,
      onChange: (value) => (props.nullable ? props.onChange?.(value) : props.onChange?.(value ?? 0)),
    },
    {
      empty,
      parse: parseNumber,
      format: (value) =>
        value === null || value === empty
          ? ''
          : value.toLocaleString('en-US', {
              useGrouping: !props.ungrouped,
              minimumFractionDigits: Number.isInteger(value) ? 0 : props.decimals,
              maximumFractionDigits: 10,
            }),
      unreadableMessage: lang('Enter a number.', 'Weka namba.'),
      problem: (value) => (value === null ? undefined : numberProblem(value, props)),
    },
  );

  // Phone keypads for decimals have no minus sign.
  const takesNegatives = props.min !== undefined && props.min < 0;
  return (
    <FieldFrame of={props} control={control}>
      <InputBox prefix={props.prefix} suffix={props.suffix}>
        <input
          {...inputAttributes}
          ref={props.inputRef}
          class="input-figure"
          inputMode={takesNegatives ? 'text' : 'decimal'}
          placeholder={props.placeholder ?? (props.nullable ? undefined : '0')}
        />
      </InputBox>
    </FieldFrame>
  );
}

/**
 * An amount, not below zero unless `signed`. A labelled field shows its currency, TZS by default;
 * a bare one only when `currency` is given.
 */
export function MoneyField(props: NumberFieldProps & { currency?: string; signed?: boolean }) {
  const currency = props.currency ?? (props.label && BASE_CURRENCY);
  return <NumberField prefix={currency} min={props.signed ? -Infinity : 0} decimals={2} {...props} />;
}

/** 18 means 18%. From 0 to 100 unless `min` or `max` say otherwise. */
export function PercentField(props: NumberFieldProps) {
  return <NumberField suffix="%" min={0} max={100} {...props} />;
}
