import type { LucideIcon } from 'lucide-preact';
import { h } from 'preact';

/** What the build makes of each icon: the package would work out its dozen attributes anew for every one drawn. */
export function outlineIcon(outline: string): LucideIcon {
  return ({ size = 24, color = 'currentColor', strokeWidth = 2, ...rest }) =>
    h(
      'svg',
      {
        width: size,
        height: size,
        viewBox: '0 0 24 24',
        fill: 'none',
        stroke: color,
        'stroke-width': strokeWidth,
        'stroke-linecap': 'round',
        'stroke-linejoin': 'round',
        'aria-hidden': rest['aria-label'] ? undefined : 'true',
        ...rest,
      },
      h('path', { d: outline }),
    );
}
