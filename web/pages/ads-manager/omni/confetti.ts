/**
 * Throws 24 small coloured pieces up from the middle of the screen, each animated by the browser
 * along keyframes worked out beforehand and removed from the page when its flight ends.
 */
const COLOURS = ['#22b378', '#0866ff', '#f7a028', '#d93025', '#8b5cf6'];
const PIECES = 24;
const FLIGHT_MS = 1500;
const FRAMES = 15;
const PULL = 0.0012;

const between = (least: number, most: number) => least + Math.random() * (most - least);

export function celebrate(): void {
  // People who ask their system for less motion get no pieces at all.
  if (matchMedia('(prefers-reduced-motion: reduce)').matches) return;
  for (let index = 0; index < PIECES; index += 1) {
    const piece = document.body.appendChild(document.createElement('i'));
    const [across, down] = [between(-30, 30), between(-70, -30)];
    piece.style.cssText = `position:fixed;z-index:var(--layer-toast);pointer-events:none;width:8px;height:12px;top:40%;left:${between(30, 70)}%;background:${COLOURS[index % COLOURS.length]}`;
    const flight = Array.from({ length: FRAMES + 1 }, (_, frame) => {
      const time = (frame / FRAMES) * FLIGHT_MS;
      // The upward push grows with time and the pull with its square. With down = -30 a piece ends
      // at its starting height: -1350 + 1350 = 0. With -70 it ends 1800px above it.
      const [x, y] = [across * time * 0.03, down * time * 0.03 + (PULL * time ** 2) / 2];
      return { transform: `translate(${x}px, ${y}px) rotate(${0.4 * time}deg)`, opacity: 1 - frame / FRAMES };
    });
    piece.animate(flight, FLIGHT_MS).addEventListener('finish', () => piece.remove());
  }
}
