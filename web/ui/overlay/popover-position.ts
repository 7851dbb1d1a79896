export interface Size {
  width: number;
  height: number;
}

export interface Box extends Size {
  left: number;
  top: number;
}

export type Alignment = 'start' | 'end';

const GAP = 4;
const MARGIN = 8;

/** Below the anchor, or above it when it does not fit below and there is more room above. */
export function placePopover(anchor: Box, popover: Size, view: Size, align: Alignment) {
  const belowTop = anchor.top + anchor.height + GAP;
  const roomBelow = view.height - belowTop - MARGIN;
  const roomAbove = anchor.top - GAP - MARGIN;
  const flipped = popover.height > roomBelow && roomAbove > roomBelow;
  const maxHeight = flipped ? roomAbove : roomBelow;
  const wantedLeft = align === 'end' ? anchor.left + anchor.width - popover.width : anchor.left;
  return {
    left: Math.max(MARGIN, Math.min(wantedLeft, view.width - popover.width - MARGIN)),
    top: flipped ? anchor.top - GAP - Math.min(popover.height, maxHeight) : belowTop,
    maxHeight,
  };
}
