/*
 * Draws the operations map as an SVG of boxes and curves, with a small copy beneath it and a
 * tooltip for the connections. The map component owns the two pieces of state, the selected box
 * and the tooltip, and passes them down with callbacks, so the parts keep no state of their own.
 * Choosing a box lights the connections that touch it and dims the others, and choosing it again
 * clears the selection.
 */
import { useState } from 'preact/hooks';
import { lang } from '#core/language.ts';
import type { OverviewProps } from '#features/business-overview/overview-sources.ts';
import { classNames } from '#ui/class-names.ts';
import { Card } from '#ui/display/card.tsx';
import { liveFigures } from './live-figures.ts';
import type { BoxFigures } from './map-figures.ts';
import {
  BOX,
  BOXES,
  connectionEnds,
  connectionPath,
  CONNECTIONS,
  MAP,
  type BoxId,
  type Connection,
} from './map-layout.ts';
import './operations-map.css';

interface Tooltip {
  text: string;
  /**
   * In pixels of the browser's viewport, as pointer events give them, and not in the units of the
   * map.
   */
  x: number;
  y: number;
}

interface FlowProps {
  connection: Connection;
  selected: BoxId | undefined;
  /**
   * Called without an argument, it takes the tooltip away.
   */
  onHover: (tooltip?: Tooltip) => void;
}

function Flow({ connection, selected, onHover }: FlowProps) {
  const { from, to, primary } = connection;
  const path = connectionPath(connection);
  // The moving dot finds its curve by this id, so it must be unique in the whole document.
  const curveId = `map-flow-${from.id}-${to.id}`;
  const isLit = selected === from.id || selected === to.id;
  // With nothing selected, a connection is neither lit nor dimmed.
  const isDimmed = selected !== undefined && !isLit;
  // The arrow is drawn from its tip, which touches the top edge of the target box. Its base lies 7
  // units higher and is 8 wide.
  const { x2, y2 } = connectionEnds(connection);
  // The dot runs only on main flows that are not dimmed, and goes faster on a lit one. The band
  // repeats the curve's path and comes last, so that it lies on top and receives the pointer.
  return (
    <g
      class={classNames(
        'map-flow',
        !primary && 'map-flow-secondary',
        isLit && 'map-flow-lit',
        isDimmed && 'map-flow-dimmed',
      )}
      data-tone={from.tone}
    >
      <path id={curveId} class="map-curve" d={path} />
      <path class="map-arrow" d={`M${x2},${y2} l-4,-7 h8 z`} />
      {primary && !isDimmed && (
        <circle class="map-dot" r={isLit ? 3.5 : 2.5}>
          <animateMotion dur={isLit ? '2s' : '3s'} repeatCount="indefinite">
            <mpath href={`#${curveId}`} />
          </animateMotion>
        </circle>
      )}
      <path
        class="map-band"
        d={path}
        onPointerMove={(event) => onHover({ text: connection.label(), x: event.clientX, y: event.clientY })}
        onPointerLeave={() => onHover()}
      />
    </g>
  );
}

interface BoxProps {
  box: (typeof BOXES)[number];
  /**
   * Undefined until the box's module has answered. A dash is shown then.
   */
  lines: BoxFigures[BoxId];
  isSelected: boolean;
  onToggle: () => void;
}

function ModuleBox({ box, lines, isSelected, onToggle }: BoxProps) {
  // A foreignObject lets a real HTML button stand inside the SVG, with keyboard focus and a
  // pressed state. The spread of BOX gives it its width and height.
  return (
    <foreignObject x={box.x} y={box.y} {...BOX} overflow="visible">
      <button type="button" class="map-box" data-tone={box.tone} aria-pressed={isSelected} onClick={onToggle}>
        <strong class="map-box-name">{box.name()}</strong>
        {lines?.map(([label, value, tone]) => (
          <span class="map-line">
            <span class="truncate muted">{label}</span>
            <strong class="figure" data-tone={tone}>
              {value}
            </strong>
          </span>
        )) ?? <span class="muted">—</span>}
      </button>
    </foreignObject>
  );
}

function Minimap({ selected }: { selected: BoxId | undefined }) {
  // The viewBox adds 90 units at each side and 60 above and below. The ends of a connection are
  // named x1, y1, x2 and y2, so they can be spread straight onto a line element.
  return (
    <svg id="ops-mm" class="minimap" viewBox={`-90 -60 ${MAP.width + 180} ${MAP.height + 120}`} aria-hidden="true">
      {CONNECTIONS.filter(({ primary }) => primary).map((connection) => (
        <line {...connectionEnds(connection)} />
      ))}
      {BOXES.map(({ id, x, y, tone }) => (
        <rect x={x} y={y} {...BOX} rx="16" data-tone={tone} opacity={id === selected ? 1 : 0.6} />
      ))}
    </svg>
  );
}

export function OperationsMap({ sources }: OverviewProps) {
  // Undefined means that no box is chosen, so at most one is selected at a time.
  const [selected, select] = useState<BoxId>();
  const [tooltip, setTooltip] = useState<Tooltip>();
  const figures = liveFigures(sources);
  // SVG paints in document order, so the boxes come after the flows and cover them where they
  // meet.
  return (
    <Card
      class="operations-map"
      title={lang('Operations Map', 'Ramani ya Shughuli')}
      description={lang(
        'How work flows through the business. Choose a box to follow it.',
        'Jinsi kazi inavyopita katika biashara. Chagua kisanduku kuifuatilia.',
      )}
    >
      <div class="map-scroll">
        <svg viewBox={`0 0 ${MAP.width} ${MAP.height}`}>
          {CONNECTIONS.map((connection) => (
            <Flow connection={connection} selected={selected} onHover={setTooltip} />
          ))}
          {BOXES.map((box) => (
            <ModuleBox
              box={box}
              lines={figures[box.id]}
              isSelected={box.id === selected}
              onToggle={() => select(box.id === selected ? undefined : box.id)}
            />
          ))}
        </svg>
      </div>
      <Minimap selected={selected} />
      {tooltip && (
        <div class="map-tooltip" role="tooltip" style={{ left: `${tooltip.x}px`, top: `${tooltip.y}px` }}>
          {tooltip.text}
        </div>
      )}
    </Card>
  );
}
