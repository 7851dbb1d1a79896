import type { LucideIcon } from 'lucide-preact';
import type { ComponentChildren } from 'preact';
import { lang } from '#core/language.ts';
import { Sparkline } from '../charts/sparkline.tsx';
import { classNames } from '../class-names.ts';
import { WORDS } from '../common-words.ts';
import type { Loadable } from '../feedback/loaded.tsx';
import { orDash } from '../present.ts';
import { isPhoneLayout } from '../theme/phone-layout.ts';
import type { Tone } from '../theme/tone.ts';
import { Badge } from './badge.tsx';
import { IconBox } from './icon-box.tsx';
import './card.css';
import './kpi-card.css';

const ARROWS = { up: '↑', down: '↓', flat: '→' };
const DIRECTION_TONES = { up: 'success', down: 'danger', flat: 'neutral' } as const;
const LONGEST_FULL_SIZE_FIGURE = 'TSh 999,999,999'.length;

export interface KpiChange {
  text: string;
  /** Puts an arrow before the text, and gives the tone unless that is said. */
  direction?: keyof typeof ARROWS;
  tone?: Tone;
}

export interface KpiCardProps {
  label: string;
  /** Leave it out while the figure is loading or has failed: a dash is shown, never a zero. */
  value?: ComponentChildren;
  caption?: ComponentChildren;
  change?: KpiChange;
  /** `success` for income, `danger` for spending, `warning` for attention, `info` for a count, `highlight` for profit. */
  tone?: Tone;
  icon?: LucideIcon;
  /** Real figures for the sparkline, oldest first. */
  series?: readonly number[];
  /** A tooltip, such as the exact amount behind a rounded one. */
  hint?: string;
  href?: string;
  onClick?: () => unknown;
  /** For a card that acts as a filter. */
  selected?: boolean;
  id?: string;
  /** Under the figure, such as what it is made of. */
  children?: ComponentChildren;
}

function KpiLabel({ label, href, onClick, selected }: KpiCardProps) {
  if (href)
    return (
      <a class="kpi-label kpi-opener" href={href}>
        {label}
      </a>
    );
  if (onClick)
    return (
      <button type="button" class="kpi-label kpi-opener" aria-pressed={selected} onClick={() => onClick()}>
        {label}
      </button>
    );
  return <span class="kpi-label">{label}</span>;
}

/** A group named by its label. */
export function KpiCard(props: KpiCardProps) {
  const { label, value, caption, change, tone = 'info', icon, series, hint, id } = props;
  const isLong = typeof value === 'string' && value.length > LONGEST_FULL_SIZE_FIGURE;
  return (
    <div id={id} class="card kpi-card" role="group" aria-label={label} data-tone={tone} title={hint}>
      <div class="kpi-top">
        <KpiLabel {...props} />
        {icon && <IconBox icon={icon} tone={tone} />}
      </div>
      <div class={classNames('kpi-value', isLong && 'kpi-value-long')}>{orDash(value)}</div>
      {props.children}
      {(change || caption) && (
        <div class="kpi-meta">
          {change && (
            <Badge tone={change.tone ?? DIRECTION_TONES[change.direction ?? 'flat']}>
              {change.direction ? `${ARROWS[change.direction]} ${change.text}` : change.text}
            </Badge>
          )}
          {caption && <span>{caption}</span>}
        </div>
      )}
      {series && (
        <div class="kpi-spark">
          <Sparkline series={series} />
        </div>
      )}
    </div>
  );
}

interface LoadedKpiProps<Data> extends KpiCardProps {
  resource: Loadable<Data>;
  figures: (data: Data) => Partial<KpiCardProps>;
}

/** A KPI card that draws a resource: a dash and the reason until its figures are there. */
export function LoadedKpi<Data>({ resource, figures, ...card }: LoadedKpiProps<Data>) {
  const state = resource.state.value;
  if (state.status === 'loaded') return <KpiCard {...card} {...figures(state.data)} />;
  const caption = state.status === 'loading' ? WORDS.loading() : lang('Could not load', 'Imeshindwa kupakia');
  return <KpiCard {...card} caption={caption} series={undefined} />;
}

/** A row of KPI cards that wraps, two abreast on phones, where above a list it scrolls sideways. `compact` is for dialogs and reports. */
export function KpiStrip({ compact, children }: { compact?: boolean; children: ComponentChildren }) {
  return (
    <div class={classNames('kpi-strip', compact && 'kpi-strip-compact')} tabIndex={isPhoneLayout.value ? 0 : undefined}>
      {children}
    </div>
  );
}
