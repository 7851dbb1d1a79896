/*
 * Wraps a bitmap in a one-page PDF file written by hand. renderPdf splits the pixels into a colour
 * plane and an alpha plane, compresses both where it can, and hands the objects to writeFile,
 * which numbers them by their place in the array. References such as 5 0 R hold just as long as
 * that order is kept.
 */
import { DESIGN_DPI } from './seal-spec.ts';

type Bytes = Uint8Array<ArrayBuffer>;
type Pixels = Pick<ImageData, 'data' | 'width' | 'height'>;

interface PdfObject {
  dictionary: string;
  stream?: Bytes;
}

const encode = (text: string) => new TextEncoder().encode(text);

/** Nothing where the platform cannot compress; the plane is then written as it is. */
async function deflate(bytes: Bytes): Promise<Bytes | undefined> {
  try {
    const compressed = new Blob([bytes]).stream().pipeThrough(new CompressionStream('deflate'));
    return new Uint8Array(await new Response(compressed).arrayBuffer());
  } catch {
    return undefined;
  }
}

function splitPlanes({ data }: Pixels): { colour: Bytes; alpha: Bytes } {
  const count = data.length / 4;
  const [colour, alpha] = [new Uint8Array(count * 3), new Uint8Array(count)];
  for (let pixel = 0; pixel < count; pixel += 1) {
    // The bitmap has four bytes to a pixel and the colour plane three, so pixel 2 moves from bytes
    // 8 to 10 to bytes 6 to 8.
    for (let channel = 0; channel < 3; channel += 1) colour[pixel * 3 + channel] = data[pixel * 4 + channel] ?? 0;
    alpha[pixel] = data[pixel * 4 + 3] ?? 0;
  }
  return { colour, alpha };
}

async function imageObject(
  { width, height }: Pixels,
  plane: Bytes,
  colourSpace: string,
  mask = '',
): Promise<PdfObject> {
  const compressed = await deflate(plane);
  // Length and Filter must describe the bytes really written, so both depend on whether deflate
  // gave a result.
  const stream = compressed ?? plane;
  const image = `/Type/XObject/Subtype/Image/Width ${width}/Height ${height}/ColorSpace/${colourSpace}/BitsPerComponent 8`;
  return {
    dictionary: `<<${image}${mask}${compressed ? '/Filter/FlateDecode' : ''}/Length ${stream.length}>>`,
    stream,
  };
}

function writeFile(objects: PdfObject[]): Blob {
  const chunks: Bytes[] = [];
  let length = 0;
  function write(...parts: (string | Bytes)[]) {
    for (const part of parts) {
      const bytes = typeof part === 'string' ? encode(part) : part;
      chunks.push(bytes);
      length += bytes.length;
    }
  }

  // The second line tells a transfer program that the file is binary.
  write('%PDF-1.4\n%âãÏÓ\n');
  const entries = objects.map(({ dictionary, stream }, index) => {
    // Taken before the object is written, because the table must point at the object's first byte.
    // With its padding, each entry is exactly 20 bytes, as the format demands.
    const offset = String(length).padStart(10, '0');
    write(`${index + 1} 0 obj\n${dictionary}\n`, ...(stream ? ['stream\n', stream, '\nendstream\n'] : []), 'endobj\n');
    return `${offset} 00000 n \n`;
  });

  // The free entry 0 counts too: six objects give a size of 7.
  const size = objects.length + 1;
  write(
    `xref\n0 ${size}\n0000000000 65535 f \n${entries.join('')}trailer\n<</Size ${size}/Root 1 0 R>>\nstartxref\n${length}\n%%EOF\n`,
  );
  return new Blob(chunks, { type: 'application/pdf' });
}

/** One page at the artwork's true printed size, holding the bitmap with its transparency as a soft mask. */
export async function renderPdf(pixels: Pixels, cssWidth: number, cssHeight: number): Promise<Blob> {
  // PDF measures in points, 72 to the inch, so 300 design units become 144. A size of 0 falls back
  // to the pixel count.
  const [width, height] = [cssWidth || pixels.width, cssHeight || pixels.height].map((units) =>
    Number(((units / DESIGN_DPI) * 72).toFixed(2)),
  );
  // An image fills a square of one unit, so the matrix stretches it over the page.
  const content = encode(`q ${width} 0 0 ${height} 0 0 cm /Im0 Do Q`);
  const { colour, alpha } = splitPlanes(pixels);
  const images = await Promise.all([
    imageObject(pixels, colour, 'DeviceRGB', '/SMask 6 0 R'),
    imageObject(pixels, alpha, 'DeviceGray'),
  ]);

  return writeFile([
    { dictionary: '<</Type/Catalog/Pages 2 0 R>>' },
    { dictionary: '<</Type/Pages/Kids[3 0 R]/Count 1>>' },
    {
      dictionary:
        `<</Type/Page/Parent 2 0 R/MediaBox[0 0 ${width} ${height}]/Group<</S/Transparency/CS/DeviceRGB>>` +
        '/Resources<</XObject<</Im0 5 0 R>>>>/Contents 4 0 R>>',
    },
    { dictionary: `<</Length ${content.length}>>`, stream: content },
    ...images,
  ]);
}
