import { readBlobBytes } from './readBlobBytes.ts';

// Draws pictures for tests, and reads the pixels of the stored photos.

type Color = 'red' | 'green' | 'blue' | 'yellow' | 'band' | 'other';

interface PictureOptions {
  readonly type?: 'image/jpeg' | 'image/png';
  readonly quality?: number;
  /** An EXIF block, inserted directly after the start marker of a JPEG. */
  readonly exif?: Uint8Array<ArrayBuffer>;
  /** Adds noise, which makes the file large. */
  readonly hasNoise?: boolean;
}

/** Draws four coloured quarters: red and green at the top, blue and yellow at the bottom. */
export async function drawPicture(
  width: number,
  height: number,
  options: PictureOptions = {},
): Promise<File> {
  const { type = 'image/jpeg', quality = 0.9, exif, hasNoise = false } = options;
  const surface = new OffscreenCanvas(width, height);
  const pen = surface.getContext('2d');
  if (!pen) throw new Error('No drawing surface');
  const [middle, centre] = [width / 2, height / 2];
  for (const [color, x, y] of [
    ['#f00', 0, 0],
    ['#0f0', middle, 0],
    ['#00f', 0, centre],
    ['#ff0', middle, centre],
  ] as const) {
    pen.fillStyle = color;
    pen.fillRect(x, y, width - x, height - y);
  }
  if (hasNoise) addNoise(pen, width, height);
  const bytes = await readBlobBytes(await surface.convertToBlob({ type, quality }));
  const parts = exif ? [bytes.subarray(0, 2), exif, bytes.subarray(2)] : [bytes];
  return new File(parts, 'photo', { type });
}

/** Returns an EXIF block with an orientation. 6 demands a rotation by 90° to the right. */
export function makeOrientationExif(orientation: number): Uint8Array<ArrayBuffer> {
  const tiff = [
    0x49,
    0x49,
    42,
    0,
    8,
    0,
    0,
    0,
    1,
    0,
    0x12,
    1,
    3,
    0,
    1,
    0,
    0,
    0,
    orientation,
    0,
    0,
    0,
    0,
    0,
    0,
    0,
  ];
  return Uint8Array.from([0xff, 0xe1, 0, tiff.length + 8, 0x45, 0x78, 0x69, 0x66, 0, 0, ...tiff]);
}

/** Reads the colours of a stored picture, and the position of the text in its caption band. */
export async function readPixels(bytes: Uint8Array<ArrayBuffer>) {
  const picture = await createImageBitmap(new Blob([bytes]));
  const { width, height } = picture;
  const pen = new OffscreenCanvas(width, height).getContext('2d', { willReadFrequently: true });
  if (!pen) throw new Error('No drawing surface');
  pen.drawImage(picture, 0, 0);

  return {
    width,
    height,
    colorAt: (x: number, y: number): Color => nameColor(pen.getImageData(x, y, 1, 1).data),
    /** Returns the bounds of the white pixels in the given rows. */
    findInk(top: number, rows: number) {
      const { data } = pen.getImageData(0, top, width, rows);
      const marks: { x: number; y: number }[] = [];
      for (let index = 0; index < width * rows; index += 1) {
        if ((data[4 * index] ?? 0) > 160)
          marks.push({ x: index % width, y: top + Math.floor(index / width) });
      }
      const [columns, lines] = [marks.map(({ x }) => x), marks.map(({ y }) => y)];
      const least = (values: number[]) => values.reduce((a, b) => Math.min(a, b), Number.POSITIVE_INFINITY);
      const most = (values: number[]) => values.reduce((a, b) => Math.max(a, b), Number.NEGATIVE_INFINITY);
      return { left: least(columns), right: most(columns), top: least(lines), bottom: most(lines) };
    },
  };
}

function addNoise(pen: OffscreenCanvasRenderingContext2D, width: number, height: number) {
  const pixels = pen.getImageData(0, 0, width, height);
  for (let start = 0; start < pixels.data.length; start += 65_536) {
    crypto.getRandomValues(pixels.data.subarray(start, start + 65_536));
  }
  pen.putImageData(pixels, 0, 0);
  pen.globalCompositeOperation = 'destination-over';
  pen.fillRect(0, 0, width, height);
}

function nameColor([red = 0, green = 0, blue = 0]: Uint8ClampedArray): Color {
  const isNear = (wanted: number[]) =>
    [red, green, blue].every((value, index) => Math.abs(value - (wanted[index] ?? 0)) < 24);
  if (isNear([255, 0, 0])) return 'red';
  if (isNear([0, 255, 0])) return 'green';
  if (isNear([0, 0, 255])) return 'blue';
  if (isNear([255, 255, 0])) return 'yellow';
  return isNear([16, 44, 33]) ? 'band' : 'other';
}
