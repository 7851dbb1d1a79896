/*
 * Fields for days, times and months that hold year-first or 24-hour text. `DateField` pairs a box
 * for typing with the browser's own date input, which is there for its calendar, and both feed one
 * control. `DateTimeField` splits its value at the T, lets a date field and a time field edit the
 * halves, and joins them again at each change.
 */
import { CalendarDays } from 'lucide-preact';
import { useRef } from 'preact/hooks';
import { calendarDay, parseDayFirst, formatDayFirst } from '#contract/calendar-day.ts';
import { lang } from '#core/language.ts';
import { isApplePhone } from '#core/surface/surface.ts';
import { classNames } from '../class-names.ts';
import { FieldFrame, InputBox } from './field-frame.tsx';
import type { Binding, Field } from './field.ts';
import { TextField, type TypingProps } from './text-field.tsx';
import type { FieldProps } from './use-control.ts';
import { useParsedControl } from './use-parsed-control.ts';

type DayProps = FieldProps & TypingProps & Binding<string>;

interface DayLimits {
  min?: string;
  max?: string;
}

/**
 * Days are compared as text, which works because year-first dates of fixed width sort in the order
 * of time. Both limits are allowed themselves: with a `min` of '2026-03-10', only '2026-03-09' and
 * earlier get the message. An empty day passes, so whether one is required is not decided here.
 */
function limitProblem(day: string, { min, max }: DayLimits): string | undefined {
  if (day && min && day < min) {
    return lang(`Choose ${formatDayFirst(min)} or later.`, `Chagua ${formatDayFirst(min)} au baadaye.`);
  }
  if (day && max && day > max) {
    return lang(`Choose ${formatDayFirst(max)} or earlier.`, `Chagua ${formatDayFirst(max)} au kabla.`);
  }
  return undefined;
}

/** Holds YYYY-MM-DD (or empty text), and shows and takes DD/MM/YYYY whatever the device's locale. */
export function DateField(props: DayProps & DayLimits) {
  const calendar = useRef<HTMLInputElement>(null);
  const { control, inputAttributes, take } = useParsedControl<string>(props, {
    empty: '',
    // `parseDayFirst` answers null for what it cannot read, where `parse` has to give undefined.
    parse: (text) => parseDayFirst(text) ?? undefined,
    format: formatDayFirst,
    // 05/11/20 is a date already, but probably the start of 05/11/2026.
    isComplete: (text) => /^$|\d{4}$|^\d{4}-\d\d-\d\d$/.test(text) && parseDayFirst(text) !== null,
    unreadableMessage: () => lang('Enter a date as DD/MM/YYYY.', 'Andika tarehe kama DD/MM/YYYY.'),
    problem: (value) => limitProblem(calendarDay(value), props),
  });

  function openCalendar() {
    // There, `showPicker` does nothing, and the focus opens the calendar. Elsewhere, Tab would go on from the unseen box.
    if (isApplePhone()) calendar.current?.focus();
    else calendar.current?.showPicker();
  }

  // Left out of the tab order, as the day can be typed in the box beside it.
  const calendarButton = (
    <button
      type="button"
      class="input-button"
      tabIndex={-1}
      disabled={props.disabled || props.readOnly}
      aria-label={lang('Calendar', 'Kalenda')}
      onClick={openCalendar}
    >
      <CalendarDays size={16} />
    </button>
  );

  return (
    <FieldFrame of={props} control={control}>
      <div class="vx-dayfirst">
        <InputBox suffix={calendarButton}>
          <input {...inputAttributes} size={10} inputMode="numeric" placeholder={props.placeholder ?? 'DD/MM/YYYY'} />
        </InputBox>
        <input
          ref={calendar}
          type="date"
          class="native-control"
          tabIndex={-1}
          aria-hidden="true"
          min={props.min}
          max={props.max}
          value={calendarDay(control.value)}
          onChange={(event) => take(event.currentTarget.value, true)}
        />
      </div>
    </FieldFrame>
  );
}

/** Holds HH:MM on the 24-hour clock. */
export function TimeField(props: DayProps) {
  return <TextField {...props} type="time" />;
}

/** Holds YYYY-MM-DDTHH:MM, or empty text until there is a day. */
export function DateTimeField(props: FieldProps & Binding<string> & DayLimits) {
  // The joined value and its handler are taken out, so that `frame` carries only labels, limits
  // and the like to the date part, which gets a field of its own.
  const { field, value, onChange, ...frame } = props;
  // Whoever deletes the day to type another keeps the time.
  const lastTime = useRef('09:00');
  const read = () => (field ? field.value : value);
  // '2026-03-09T14:30' gives both halves. Empty text splits into one empty part, so the day is
  // empty and the time falls back to the last one.
  const [day = '', time = lastTime.current] = read().split('T');

  function change(nextDay: string, nextTime: string) {
    // Noted even when the day is empty: after deleting the day of a value at 14:30, the next day
    // typed gets 14:30 again.
    lastTime.current = nextTime;
    // Without a day the whole is empty text, whatever the time. A day whose time was cleared gets
    // midnight: '2026-03-09' and '' give '2026-03-09T00:00'.
    const next = nextDay && `${nextDay}T${nextTime || '00:00'}`;
    if (field) field.value = next;
    onChange?.(next);
  }

  // Presents the day half as a field. The getters read the real value and error at each access,
  // and the setter puts the time back on before storing.
  const dayPart: Field<string> = {
    name: field?.name ?? '',
    get error() {
      return field?.error;
    },
    get value() {
      return read().slice(0, 10);
    },
    set value(next) {
      change(next, time);
    },
  };

  // The time is disabled until there is a day, because `change` would store empty text for it.
  // Seconds are cut off for display, so '14:30:00' shows as 14:30.
  return (
    <div class={classNames('field date-time-field', props.wide && 'is-wide')}>
      <DateField {...frame} field={dayPart} />
      <TimeField
        label={props.label && lang('Time', 'Saa')}
        aria-label={lang('Time', 'Saa')}
        disabled={props.disabled || !day}
        value={time.slice(0, 5)}
        onChange={(next) => change(day, next)}
      />
    </div>
  );
}

/** Holds YYYY-MM. */
export function MonthField(props: DayProps) {
  return <TextField placeholder="YYYY-MM" {...props} type="month" />;
}
