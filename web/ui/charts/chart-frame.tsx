/*
 * Draws the axes, legend and tooltip of a chart, and leaves the bars or lines to a `children`
 * function. `ChartFrame` shows a notice when there is nothing to plot; otherwise `PlotArea`
 * measures its width, derives the scales from it and from the ticks, and passes them on as a
 * `Plot`. The label that the pointer or the arrow keys reach is kept as `active`, which places
 * both the guide line and the tooltip.
 */
import { ChartSpline } from 'lucide-preact';
import type { ComponentChildren } from 'preact';
import { useEffect, useRef, useState } from 'preact/hooks';
import { clamp } from '#contract/numbers.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { classNames } from '../class-names.ts';
import { EmptyState } from '../feedback/empty-state.tsx';
import { axisTicks, formatShort, seriesColor } from './chart-scale.ts';
import './charts.css';

const MARGIN = { left: 46, right: 16, top: 12, bottom: 26 };
const LABEL_WIDTH = 64;

export interface ChartSeries {
  name: string;
  /** One for each label. */
  values: readonly number[];
  /** A token, such as `var(--success)`. By default the next of the chart palette. */
  color?: string;
  /** For a series in a unit of its own, in place of the chart's. */
  format?: ((value: number) => string) | undefined;
}

export interface ChartProps {
  /** What the chart shows, for screen readers. */
  label: string;
  /**
   * One index counts through these, `fullLabels` and the `values` of each series, so their order
   * must agree.
   */
  labels: readonly string[];
  /** Longer labels, for the tooltip. */
  fullLabels?: readonly string[];
  series: readonly ChartSeries[];
  /** Writes a value in the tooltip; shillings unless said. */
  format?: (value: number) => string;
  formatAxis?: (value: number) => string;
  height?: number;
  /** Shown in place of a chart whose values are all zero. */
  empty?: string;
}

/**
 * `x` turns the index of a label, and `y` a value, into pixels of the SVG. `active` is undefined
 * while no label is being read.
 */
export interface Plot {
  x: (index: number) => number;
  y: (value: number) => number;
  /** The distance between two labels. */
  step: number;
  active: number | undefined;
}

interface ChartFrameProps extends ChartProps {
  /** Bars stand in the middle of a band each; a line runs from edge to edge. */
  banded?: boolean;
  /** The values that the axis must reach. */
  extent: number[];
  children: (plot: Plot) => ComponentChildren;
}

export function NoChartData({ text }: { text?: string }) {
  return (
    <EmptyState compact icon={ChartSpline}>
      {text ?? lang('No data yet', 'Bado hakuna data')}
    </EmptyState>
  );
}

export function Swatch({ color }: { color: string }) {
  return <span class="chart-swatch" style={{ background: color }} />;
}

/**
 * The width is 0 until the observer first reports, so the first render of `PlotArea` has no
 * positive step and leaves out the SVG.
 */
function useWidth() {
  const element = useRef<HTMLDivElement>(null);
  const [width, setWidth] = useState(0);
  useEffect(() => {
    const watch = new ResizeObserver(([entry]) => setWidth(entry?.contentRect.width ?? 0));
    if (element.current) watch.observe(element.current);
    return () => watch.disconnect();
  }, []);
  return { element, width };
}

/**
 * A series' own `format` goes before the chart's, and a value missing at this index reads as zero.
 */
function Readings({
  index,
  labels,
  fullLabels = labels,
  series,
  format = formatMoney,
}: ChartProps & { index: number }) {
  return (
    <>
      <strong>{fullLabels[index]}</strong>
      {series.map((one, place) => (
        <div class="chart-key">
          <Swatch color={seriesColor(one, place)} />
          <span class="chart-key-name">{one.name}</span>
          <strong class="figure">{(one.format ?? format)(one.values[index] ?? 0)}</strong>
        </div>
      ))}
    </>
  );
}

function PlotArea(props: ChartFrameProps) {
  const { labels, banded, height = 220, formatAxis = formatShort } = props;
  const { element, width } = useWidth();
  const [active, setActive] = useState<number>();

  const ticks = axisTicks(props.extent);
  // The outermost ticks are the ends of the scale. `y` divides by the distance between them, so
  // there must be two different ticks.
  const [lowest, highest] = [Math.min(...ticks), Math.max(...ticks)];
  // A single label is centred even on a line chart, where `labels.length - 1` would divide by
  // zero.
  const centred = banded || labels.length === 1;
  // At a width of 462 the plot is 400 wide. Four bands then have a step of 100 and the first
  // centre at 96; five points of a line also have a step of 100, but run from 46 to 446.
  const step = (width - MARGIN.left - MARGIN.right) / (centred ? labels.length : labels.length - 1);
  const x = (index: number) => MARGIN.left + step * (centred ? index + 0.5 : index);
  const floor = height - MARGIN.bottom;
  // Pixels count downwards, so the lowest tick lies on `floor` and the highest at the top margin.
  // At the default height `floor` is 194, and with ticks from 0 to 100 the value 50 lands at 103.
  const y = (value: number) => floor - ((value - lowest) / (highest - lowest)) * (floor - MARGIN.top);
  // Allows 7 pixels a character and 14 more, but no more than 64. Labels of five characters need
  // 49, so at a step of 20 every third one is written.
  const labelEvery = Math.ceil(Math.min(LABEL_WIDTH, 7 * Math.max(...labels.map((text) => text.length)) + 14) / step);
  // Clamped, so that a pointer over the margins or an arrow key at either end stays on an existing
  // label.
  const activate = (index: number) => setActive(clamp(index, 0, labels.length - 1));
  // The reverse of `x`, rounded to the nearest label: with the first at 96 and a step of 100, a
  // pointer at 250 gives 1.54 and so index 2.
  const pointAt = (event: PointerEvent) => activate(Math.round((event.offsetX - x(0)) / step));

  function handleKey({ key }: KeyboardEvent) {
    // With no label active, the right arrow starts at the first and the left arrow at the last.
    if (key === 'ArrowRight') activate((active ?? -1) + 1);
    if (key === 'ArrowLeft') activate((active ?? labels.length) - 1);
  }

  return (
    <div
      ref={element}
      class="chart-plot"
      style={{ height: `${height}px` }}
      role="group"
      aria-label={props.label}
      aria-description={lang('Use the arrow keys to read the values.', 'Tumia vitufe vya mishale kusoma thamani.')}
      tabIndex={0}
      onPointerMove={pointAt}
      onPointerDown={pointAt}
      onPointerLeave={(event) => event.pointerType === 'mouse' && setActive(undefined)}
      onBlur={() => setActive(undefined)}
      onKeyDown={handleKey}
    >
      {step > 0 && (
        <svg width={width} height={height} aria-hidden="true">
          {ticks.map((tick) => (
            <>
              <line
                class={tick === 0 ? 'chart-zero' : 'chart-grid'}
                x1={MARGIN.left}
                x2={width - MARGIN.right}
                y1={y(tick)}
                y2={y(tick)}
              />
              <text x={MARGIN.left - 8} y={y(tick) + 4} text-anchor="end">
                {formatAxis(tick)}
              </text>
            </>
          ))}
          {labels.map(
            (text, index) =>
              index % labelEvery === 0 && (
                <text x={x(index)} y={height - 6} text-anchor="middle">
                  {text}
                </text>
              ),
          )}
          {active !== undefined && (
            <line
              class="chart-guide"
              stroke-width={banded ? step : 2}
              x1={x(active)}
              x2={x(active)}
              y1={MARGIN.top}
              y2={floor}
            />
          )}
          {props.children({ x, y, step, active })}
        </svg>
      )}
      <div aria-live="polite">
        {active !== undefined && (
          <div
            class={classNames('chart-tooltip', x(active) > width / 2 && 'chart-tooltip-before')}
            style={{ '--point': `${x(active)}px` }}
          >
            <Readings {...props} index={active} />
          </div>
        )}
      </div>
    </div>
  );
}

/** The axes, legend and tooltip that line and bar charts share. */
export function ChartFrame(props: ChartFrameProps) {
  // `every` is also true for an empty list, so a chart without any values ends here too.
  if (props.extent.every((value) => value === 0)) return <NoChartData text={props.empty} />;
  return (
    <div class="chart">
      <PlotArea {...props} />
      {props.series.length > 1 && (
        <div class="chart-legend">
          {props.series.map((one, place) => (
            <span class="chart-key">
              <Swatch color={seriesColor(one, place)} />
              {one.name}
            </span>
          ))}
        </div>
      )}
    </div>
  );
}
