/*
 * Shows a stage board and a month calendar, both driven by signals in the showcase. The components
 * report a move or a change of month through callbacks, and the new value written to the signal
 * comes back to them as a prop. Leads and events live in memory, so a reload brings back the
 * starting state.
 */
import { useSignal } from '@preact/signals';
import { addDays, today } from '#contract/calendar-day.ts';
import { MonthGrid, type CalendarEvent } from '#ui/display/month-grid.tsx';
import { StageBoard, type Stage } from '#ui/display/stage-board.tsx';
import { Text } from '#ui/display/text.tsx';
import { toast } from '#ui/feedback/toast.tsx';

const STAGES: Stage[] = [
  { id: 'new', label: 'New', tone: 'info' },
  { id: 'quoted', label: 'Quoted', tone: 'warning' },
  { id: 'won', label: 'Won', tone: 'success' },
];

/**
 * The days are worked out once, when the module loads. The stock take runs from nine days ago to
 * seven days ago, so early in a month it falls in the month before.
 */
const EVENTS: CalendarEvent[] = [
  { day: today(), label: 'VAT return due', tone: 'danger' },
  {
    day: addDays(today(), -9),
    lastDay: addDays(today(), -7),
    label: 'Stock take',
    tone: 'info',
    onClick: () => toast('Stock take', 'info'),
  },
];

export function Showcase() {
  // Holds a day, not a month number; today stands for the current month.
  const month = useSignal(today());
  // `name` serves as the card key, so it must be unique, and `stage` must be the id of one of
  // `STAGES`. A move finds its lead by object identity and replaces it with a copy in a new array,
  // because changing the lead in place would not notify the signal.
  const leads = useSignal([
    { name: 'Arusha Safari Lodge', need: 'Solar water heaters', stage: 'new' },
    { name: 'Dodoma Wine Growers', need: 'Irrigation pumps', stage: 'new' },
    { name: 'Tanga Cement Works', need: 'Safety boots', stage: 'quoted' },
  ]);
  return (
    <>
      <StageBoard
        label="Pipeline"
        stages={STAGES}
        cards={leads.value}
        cardKey={(lead) => lead.name}
        stageOf={(lead) => lead.stage}
        drawCard={(lead) => (
          <>
            <strong>{lead.name}</strong>
            <Text tone="neutral">{lead.need}</Text>
          </>
        )}
        onMove={(moved, stage) =>
          (leads.value = leads.value.map((lead) => (lead === moved ? { ...lead, stage } : lead)))
        }
        empty="No leads"
      />
      <MonthGrid
        month={month.value}
        onMonth={(next) => (month.value = next)}
        events={EVENTS}
        onDayClick={(day) => toast(day, 'info')}
      />
    </>
  );
}
