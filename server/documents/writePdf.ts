import { deflateSync } from 'node:zlib';
import type { TextLine } from '../records/documents.ts';
import { boxOfRun, shareOf } from './layOutText.ts';

/** A page to draw. Coordinates are in points from its top left corner. */
export interface PdfPage {
  readonly width: number;
  readonly height: number;
  /** How far viewers rotate the page, in degrees. */
  readonly rotation?: 0 | 90 | 180 | 270;
  readonly lines: readonly PdfLine[];
  /** Each stroke is a list of alternating x and y coordinates. */
  readonly strokes?: readonly (readonly number[])[];
  /** Drawn below everything else. */
  readonly images?: readonly PdfImage[];
}

/**
 * A greyscale image with one byte per pixel, row by row. `x`, `y`, `width` and `height` are its place on the page.
 */
export interface PdfImage {
  readonly x: number;
  readonly y: number;
  readonly width: number;
  readonly height: number;
  readonly columns: number;
  readonly rows: number;
  readonly pixels: Uint8Array;
}

interface PdfLine {
  readonly text: string;
  readonly x: number;
  readonly y: number;
  readonly size?: number;
  /** Direction of the text, as a vector (right, up) of length 1. By default the text runs to the right. */
  readonly direction?: readonly [number, number];
}

/** Characters whose codes in the standard fonts differ from Latin-1. */
const windowsLetters: Readonly<Record<string, number>> = {
  '–': 0x96,
  '—': 0x97,
  '•': 0x95,
  '„': 0x84,
  '“': 0x93,
};
const LETTER_WIDTH = 0.55;
const USUAL_SIZE = 12;

/** Creates a small PDF with lines of text, for the demo and for tests. */
export function writePdf(pages: readonly PdfPage[]): Buffer {
  const objects: Buffer[] = [
    Buffer.from('<</Type/Catalog/Pages 2 0 R>>'),
    Buffer.from(
      `<</Type/Pages/Count ${pages.length}/Kids[${pages.map((_, index) => `${4 + index * 2} 0 R`).join(' ')}]>>`,
    ),
    Buffer.from('<</Type/Font/Subtype/Type1/BaseFont/Helvetica/Encoding/WinAnsiEncoding>>'),
  ];
  // The objects of the images follow after those of all pages.
  const pictures: Buffer[] = [];
  for (const [index, page] of pages.entries()) {
    const { width, height, rotation = 0, images = [] } = page;
    const firstPicture = 4 + pages.length * 2 + pictures.length;
    const named = images.map((_, at) => `/I${at} ${firstPicture + at} 0 R`).join('');
    pictures.push(...images.map(encodeImage));
    objects.push(
      Buffer.from(
        `<</Type/Page/Parent 2 0 R/MediaBox[0 0 ${width} ${height}]/Rotate ${rotation}` +
          `/Resources<</Font<</F1 3 0 R>>/XObject<<${named}>>>>/Contents ${5 + index * 2} 0 R>>`,
      ),
      encodeStream('', encodeText(drawPage(page))),
    );
  }
  return joinObjects([...objects, ...pictures]);
}

/** The position of each line as `readPdf` would find it, in fractions of the page. */
export function placeLines({ width, height, lines }: PdfPage): TextLine[] {
  return lines.map((line) => {
    const { text, size = USUAL_SIZE } = line;
    const transform = placeLine(line, height).map((entry, at) => (at < 4 ? entry * size : entry));
    const box = boxOfRun({ transform, width: text.length * size * LETTER_WIDTH });
    return { text, rectangle: shareOf(box, [0, 0, width, height]) };
  });
}

/** The text matrix of a line. */
function placeLine({ x, y, direction: [right, up] = [1, 0] }: PdfLine, pageHeight: number): number[] {
  return [right, up, -up, right, x, pageHeight - y];
}

function encodeImage({ columns, rows, pixels }: PdfImage): Buffer {
  const described =
    `/Type/XObject/Subtype/Image/Width ${columns}/Height ${rows}` +
    '/ColorSpace/DeviceGray/BitsPerComponent 8/Filter/FlateDecode';
  return encodeStream(described, deflateSync(pixels, { level: 1 }));
}

function encodeStream(described: string, content: Buffer): Buffer {
  return Buffer.concat([
    Buffer.from(`<<${described}/Length ${content.length}>>stream\n`),
    content,
    Buffer.from('\nendstream'),
  ]);
}

function drawPage({ height, lines, strokes = [], images = [] }: PdfPage): string {
  const pictures = images.map(
    (image, at) =>
      `q ${image.width} 0 0 ${image.height} ${image.x} ${height - image.y - image.height} cm /I${at} Do Q`,
  );
  const drawn = strokes.map(([x = 0, y = 0, ...rest]) => {
    const way = [`${x} ${height - y} m`];
    for (let at = 0; at < rest.length; at += 2) way.push(`${rest[at]} ${height - (rest[at + 1] ?? 0)} l`);
    return `${way.join(' ')} S`;
  });
  const written = lines.map((line) => {
    const escaped = line.text.replace(/[\\()]/g, '\\$&');
    return `BT /F1 ${line.size ?? USUAL_SIZE} Tf ${placeLine(line, height).join(' ')} Tm (${escaped}) Tj ET`;
  });
  return [...pictures, ...drawn, ...written].join('\n');
}

function encodeText(text: string): Buffer {
  return Buffer.from(Array.from(text, (letter) => windowsLetters[letter] ?? letter.charCodeAt(0) & 0xff));
}

function joinObjects(objects: readonly Buffer[]): Buffer {
  const parts: Buffer[] = [Buffer.from('%PDF-1.7\n%\xE2\xE3\xCF\xD3\n', 'latin1')];
  let length = parts[0]?.length ?? 0;
  const add = (part: Buffer) => {
    parts.push(part);
    length += part.length;
  };
  const places = objects.map((object, index) => {
    const place = length;
    add(Buffer.concat([Buffer.from(`${index + 1} 0 obj\n`), object, Buffer.from('\nendobj\n')]));
    return `${String(place).padStart(10, '0')} 00000 n \n`;
  });
  const table = length;
  add(
    Buffer.from(
      `xref\n0 ${objects.length + 1}\n0000000000 65535 f \n${places.join('')}` +
        `trailer<</Size ${objects.length + 1}/Root 1 0 R>>\nstartxref\n${table}\n%%EOF\n`,
    ),
  );
  return Buffer.concat(parts);
}
