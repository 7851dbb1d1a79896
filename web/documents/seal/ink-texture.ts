/** Design units to one cell of the blotch field. A coarser field punches holes the size of letters. */
const BLOTCH_CELL = 4.5;

type Pixels = Pick<ImageData, 'data' | 'width' | 'height'>;

/** A small seeded generator of numbers from 0 up to 1, so that a design always renders the same. */
function mulberry32(seed: number): () => number {
  let state = seed;
  return () => {
    state = (state + 0x6d_2b_79_f5) | 0;
    let mixed = Math.imul(state ^ (state >>> 15), 1 | state);
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed;
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32;
  };
}

/** Smooth noise over the bitmap: low where the stamp was dry. */
function blotchField({ width, height }: Pixels, scale: number, random: () => number) {
  const columns = Math.max(4, Math.round(width / (BLOTCH_CELL * scale)));
  const rows = Math.max(4, Math.round(height / (BLOTCH_CELL * scale)));
  const cells = Float64Array.from({ length: columns * rows }, random);
  const cell = (column: number, row: number) => cells[row * columns + column] ?? 0;
  const mix = (from: number, to: number, share: number) => from + (to - from) * share;

  return (x: number, y: number) => {
    const across = (x / width) * (columns - 1);
    const down = (y / height) * (rows - 1);
    const column = Math.floor(across);
    const row = Math.floor(down);
    const upper = mix(cell(column, row), cell(column + 1, row), across - column);
    const lower = mix(cell(column, row + 1), cell(column + 1, row + 1), across - column);
    return mix(upper, lower, down - row);
  };
}

function fade({ data, width }: Pixels, x: number, y: number, factor: number): void {
  const alpha = (y * width + x) * 4 + 3;
  data[alpha] = (data[alpha] ?? 0) * factor;
}

function dragScratch(pixels: Pixels, scale: number, random: () => number): void {
  const top = Math.floor(random() * pixels.height);
  const left = Math.floor(random() * pixels.width * 0.5);
  const length = Math.floor((0.25 + random() * 0.5) * pixels.width);
  const thickness = Math.max(1, Math.round(scale * (0.6 + random() * 1.4)));

  for (let along = 0; along < length && left + along < pixels.width; along += 1) {
    const wobble = Math.round(Math.sin(along / (7 * scale)) * scale);
    for (let y = top + wobble; y < top + wobble + thickness; y += 1) {
      if (y >= 0 && y < pixels.height) fade(pixels, left + along, y, 0.35);
    }
  }
}

/** Makes a flat drawing read as ink on paper: dry patches, speckles and a few scratches. Only alpha changes. */
export function distress(pixels: Pixels, amount: number, seed: number, scale: number): void {
  if (amount <= 0) return;
  const random = mulberry32(seed || 1);
  const wetness = blotchField(pixels, scale, random);
  const blotchCut = 0.34 * amount;
  const speckleRate = 0.1 * amount;

  for (let y = 0; y < pixels.height; y += 1) {
    for (let x = 0; x < pixels.width; x += 1) {
      if (pixels.data[(y * pixels.width + x) * 4 + 3] === 0) continue;
      const wet = wetness(x, y);
      if (wet < blotchCut) fade(pixels, x, y, (wet / blotchCut) ** 2);
      if (random() < speckleRate) fade(pixels, x, y, 0.25);
    }
  }
  for (let scratch = 0; scratch < Math.round(3 * amount); scratch += 1) dragScratch(pixels, scale, random);
}
