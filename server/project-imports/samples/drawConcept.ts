/*
 * Turns the rows of a concept into the pages of a PDF and records where its objects ended up. Each
 * page starts as a mutable `Sheet`, into which the drawing functions push texts, strokes and, by
 * record key, boxes. `drawConcept` then strips the boxes from the pages and converts them into
 * regions, as shares of the page for the network and as PDF points for the two tables. The page of
 * places has to be turned before its boxes are converted, because a region refers to the page as
 * it is stored in the file.
 */
import type { Lineage } from '../../../src/core/contracts/importModel.ts';
import type { Rectangle } from '../../../src/core/contracts/pageGeometry.ts';
import type { PdfPage } from '../../documents/writePdf.ts';
import type { Sheets } from '../../records/sheets.ts';
import { Reading, type Row } from '../Reading.ts';

type Region = NonNullable<Lineage['sourceRegion']>;

/** Position of an object in a drawn plan. */
export interface Place {
  /** Counted from 1. */
  readonly page: number;
  /**
   * On page 1 in shares of the page, measured from the top; on pages 2 and 3 in points, measured
   * from the bottom. `unit` tells them apart.
   */
  readonly region: Region;
}

interface DrawnPlan {
  readonly pages: readonly PdfPage[];
  /**
   * By the key of a record. The line of a cabinet in the table of places has the key "kvzHeader:" and the cabinet's
   * id.
   */
  readonly places: ReadonlyMap<string, Place>;
}

/** A page while it is being drawn, in points from its top left corner. */
interface Sheet {
  readonly width: number;
  readonly height: number;
  readonly rotation?: 90;
  readonly lines: PdfPage['lines'][number][];
  readonly strokes: number[][];
  readonly boxes: Map<string, Rectangle>;
}

const LONG = 842;
const SHORT = 595;
const MARGIN = 40;
/**
 * Neighbouring spots in a row are 210 apart, which leaves 80 between two boxes, enough for the 62
 * wide label of a cable.
 */
const NODE = { width: 130, height: 44 };
const ROW_HEIGHT = 26;
/** Narrow enough to be fully visible beside the findings. */
const TABLE_WIDTH = 420;

/** Positions of the places in the drawing of the network, by their ids. */
const spots: Readonly<Record<string, readonly [x: number, y: number]>> = {
  'P-1': [40, 190],
  'M-1': [250, 190],
  'M-2': [460, 190],
  'M-3': [670, 190],
  'KVz-2': [40, 380],
  'KVz-1': [250, 380],
  'KVz-3': [460, 380],
};

/**
 * Draws the plan of a concept that has the small sample network. The pages show the network, a table of its places
 * (rotated in the file), and the splices.
 */
export function drawConcept(sheets: Sheets): DrawnPlan {
  const reading = new Reading(sheets, 'de', () => ({}));
  const network = drawNetwork(reading);
  const places = turn(drawPlaces(reading));
  const splices = drawSplices(reading);
  return {
    pages: [network, places, splices].map(({ boxes: _, ...page }) => page),
    places: new Map([
      ...listPlaces(1, network, toShares),
      ...listPlaces(2, places, toPoints),
      ...listPlaces(3, splices, toPoints),
    ]),
  };
}

function listPlaces(
  page: number,
  sheet: Sheet,
  toRegion: (box: Rectangle, sheet: Sheet) => Region,
): [string, Place][] {
  return [...sheet.boxes].map(([key, box]) => [key, { page, region: toRegion(box, sheet) }]);
}

function drawNetwork(reading: Reading): Sheet {
  const [info] = reading.rows('ProjectInfo');
  const sheet = newSheet(LONG, SHORT, `Faserkonzept ${info?.text('ProjectName')}`);
  write(
    sheet,
    MARGIN,
    78,
    `${info?.text('Customer')} · ${info?.text('Designer')} · Version ${info?.text('ConceptVersion')}`,
  );
  const schachts = new Map(reading.rows('Schacht').map((row) => [row.text('SchachtId'), row]));
  for (const row of reading.rows('PoP')) {
    drawNode(sheet, 'pop', row.text('PopId'), row.text('PopNumber'), row.text('Address'));
  }
  for (const row of reading.rows('Muffe')) {
    const schacht = schachts.get(row.text('SchachtId'));
    drawNode(
      sheet,
      'muffe',
      row.text('MuffeId'),
      row.text('Designation'),
      `Schacht ${schacht?.text('Number')}`,
    );
  }
  for (const row of reading.rows('KVz')) {
    drawNode(sheet, 'kvz', row.text('KvzId'), row.text('Number'), `${row.text('HeaderFibers')} Fasern`);
  }
  const cables = new Map(reading.rows('Cables').map((row) => [row.text('CableId'), row]));
  // Connections decide what is drawn: a cable without one gets neither line nor box, and a
  // connection whose cable is unknown is skipped.
  for (const row of reading.rows('Connections')) {
    const cable = cables.get(row.text('CableId'));
    if (cable) drawCable(sheet, cable, row.text('FromId'), row.text('ToId'));
  }
  // Six entries make a column, and columns are 250 apart: index 7 goes to x 290 and y 478. Three
  // columns fit, as a fourth would begin at x 790 of 842.
  for (const [index, text] of listLabels(reading).entries()) {
    write(sheet, MARGIN + 250 * Math.floor(index / 6), 460 + 18 * (index % 6), text, 9);
  }
  return sheet;
}

/** The legend, in the form that the analysis of a project's documents can read. */
function listLabels(reading: Reading): string[] {
  // One map serves the ids of four sheets, so an id must not occur in two of them. The number of a
  // PoP loses its first hyphen: "PoP-07" becomes "PoP 07".
  const names = new Map([
    ...reading
      .rows('PoP')
      .map((row) => [row.text('PopId'), row.text('PopNumber').replace('-', ' ')] as const),
    ...reading.rows('Schacht').map((row) => [row.text('SchachtId'), row.text('Number')] as const),
    ...reading.rows('Muffe').map((row) => [row.text('MuffeId'), row.text('Designation')] as const),
    ...reading.rows('KVz').map((row) => [row.text('KvzId'), row.text('Number')] as const),
  ]);
  const name = (id: string) => names.get(id);
  const ends = new Map(
    reading
      .rows('Connections')
      .map((row) => [row.text('CableId'), `${name(row.text('FromId'))} – ${name(row.text('ToId'))}`]),
  );
  return [
    ...reading.rows('PoP').map((row) => `${name(row.text('PopId'))}, ${row.text('Address')}`),
    ...reading.rows('Schacht').map((row) => `Schacht ${row.text('Number')}, ${row.text('Address')}`),
    ...reading
      .rows('Muffe')
      .map((row) => `Muffe ${row.text('Designation')}, Schacht ${name(row.text('SchachtId'))}`),
    ...reading.rows('KVz').map((row) => `${row.text('Number')}, ${row.text('Address')}`),
    ...reading
      .rows('Cables')
      .map(
        (row) =>
          `Kabel ${row.text('Designation')}, ${row.text('RezizCount')}F, ${ends.get(row.text('CableId'))}`,
      ),
  ];
}

function drawNode(sheet: Sheet, kind: string, id: string, name: string, about: string): void {
  // Ids outside `spots` all fall back to the top left corner and would cover one another, hence
  // the restriction to the small sample network.
  const [x, y] = spots[id] ?? [0, 0];
  const box = { x, y, ...NODE };
  sheet.boxes.set(`${kind}:${id}`, box);
  frame(sheet, box);
  write(sheet, x + 10, y + 19, name, 12);
  write(sheet, x + 10, y + 35, about, 9);
}

function drawCable(sheet: Sheet, cable: Row<'Cables'>, fromId: string, toId: string): void {
  const [fromX, fromY] = spots[fromId] ?? [0, 0];
  const [toX, toY] = spots[toId] ?? [0, 0];
  const label = [
    cable.text('Designation'),
    `${cable.text('RezizCount')}F`,
    `${cable.text('MicroductSpec')}`,
    `${cable.text('DesignLengthMeters')} m`,
  ];
  // Two directions are handled: to the right within a row, and down within a column. From M-1 to
  // M-2 the line runs at y 212 from x 380 to 460, with its four labels above it at y 168 to 204.
  // From M-1 to KVz-1 it runs at x 315 from y 234 to 380.
  const isAcross = fromY === toY;
  const middle = { x: fromX + NODE.width / 2, y: fromY + NODE.height / 2 };
  sheet.strokes.push(
    isAcross ? [fromX + NODE.width, middle.y, toX, middle.y] : [middle.x, fromY + NODE.height, middle.x, toY],
  );
  const x = isAcross ? fromX + NODE.width + 8 : middle.x + 8;
  const y = isAcross ? middle.y - 44 : fromY + NODE.height + 50;
  for (const [index, text] of label.entries()) write(sheet, x, y + index * 12, text, 9);
  sheet.boxes.set(`cable:${cable.text('CableId')}`, { x: x - 2, y: y - 10, width: 62, height: 50 });
}

/**
 * A cabinet already has a box on the network page. Its line here needs a prefix of its own,
 * because an equal key would replace that box when the lists of all pages are merged into one map.
 */
function drawPlaces(reading: Reading): Sheet {
  const sheet = newSheet(LONG, SHORT, 'Schächte und Kabelverzweiger');
  const lines = [
    ...reading.rows('Schacht').map((row) => ({
      key: `schacht:${row.text('SchachtId')}`,
      cells: [row.text('Number'), row.text('Address'), row.text('City'), 'Schacht'],
    })),
    ...reading.rows('KVz').map((row) => ({
      key: `kvzHeader:${row.text('KvzId')}`,
      cells: [
        row.text('Number'),
        row.text('Address'),
        row.text('City'),
        `${row.text('HeaderFibers')} Fasern, ${row.text('HeaderBundles')} Bd aktiv`,
      ],
    })),
  ];
  drawTable(sheet, [MARGIN, 110, 210, 300], lines);
  return sheet;
}

function drawSplices(reading: Reading): Sheet {
  const sheet = newSheet(SHORT, LONG, 'Spleißplan');
  const nameOf = new Map(reading.rows('Cables').map((row) => [row.text('CableId'), row.text('Designation')]));
  // The empty text for a missing cable is what lets the cells below fall back with `||`.
  const tube = (cableId: string, number: string) => (cableId ? `${nameOf.get(cableId)} Bd ${number}` : '');
  drawTable(
    sheet,
    [MARGIN, 90, 190, 300],
    reading.rows('SpliceMap').map((row) => {
      // A row without an incoming cable is shown as a reserve, with its tube taken from the
      // outgoing side. If that is tube 8 of HK 71 in M-1, with EVS 15, the cells read "M1", "HK 71
      // Bd 8", "Reserve" and "EVS 15". Otherwise the third cell names the outgoing tube or,
      // without one, the house drop.
      const [cable, number] = [row.text('OutgoingCableId'), row.text('OutgoingBd')];
      const evs = row.text('ReferenceEvs');
      return {
        key: `splice:${row.number}`,
        cells: [
          row.text('MuffeId').replace('-', ''),
          tube(row.text('IncomingCableId'), row.text('IncomingHkBd')) || tube(cable, number),
          row.text('IncomingCableId') ? tube(cable, number) || row.text('HouseDrop') : 'Reserve',
          evs && `EVS ${evs}`,
        ],
      };
    }),
  );
  return sheet;
}

function drawTable(
  sheet: Sheet,
  columns: readonly number[],
  lines: readonly { readonly key: string; readonly cells: readonly string[] }[],
): void {
  // There is no page break. Starting at y 90 with 26 for each row, 19 rows fit on the page of
  // places and 28 on that of the splices.
  for (const [index, { key, cells }] of lines.entries()) {
    const y = 90 + index * ROW_HEIGHT;
    sheet.boxes.set(key, { x: MARGIN, y, width: TABLE_WIDTH, height: ROW_HEIGHT });
    for (const [column, text] of cells.entries()) write(sheet, (columns[column] ?? 0) + 6, y + 17, text, 11);
    sheet.strokes.push([MARGIN, y + ROW_HEIGHT, MARGIN + TABLE_WIDTH, y + ROW_HEIGHT]);
  }
}

function newSheet(width: number, height: number, title: string): Sheet {
  const sheet: Sheet = { width, height, lines: [], strokes: [], boxes: new Map() };
  write(sheet, MARGIN, 56, title, 20);
  return sheet;
}

function write(sheet: Sheet, x: number, y: number, text: string, size = 10): void {
  if (text) sheet.lines.push({ text, x, y, size });
}

function frame(sheet: Sheet, { x, y, width, height }: Rectangle): void {
  sheet.strokes.push([x, y, x + width, y, x + width, y + height, x, y + height, x, y]);
}

/** Rotates a page in the file, so that viewers have to turn it back. */
function turn({ width, height, lines, strokes, boxes }: Sheet): Sheet {
  // The right edge becomes the top: (842, 0) moves to (0, 0), and (0, 0) to (0, 842). `width` is
  // that of the sheet before the turn.
  const onSide = (x: number, y: number) => [y, width - x] as const;
  return {
    width: height,
    height: width,
    rotation: 90,
    lines: lines.map((line) => {
      const [x, y] = onSide(line.x, line.y);
      return { ...line, x, y, direction: [0, 1] };
    }),
    strokes: strokes.map((stroke) =>
      stroke.flatMap((value, index) => (index % 2 ? [] : onSide(value, stroke[index + 1] ?? 0))),
    ),
    boxes: new Map(
      [...boxes].map(([key, box]) => {
        // The top right corner of a box is its top left one after the turn. The first table row,
        // at x 40 and y 90, 420 wide and 26 high, moves to x 90 and y 382, 26 wide and 420 high.
        const [x, y] = onSide(box.x + box.width, box.y);
        return [key, { x, y, width: box.height, height: box.width }] as const;
      }),
    ),
  };
}

/**
 * PDF measures y from the bottom of the page, so the lower edge of the box counts. The first row
 * of the turned table gets 842 - 382 - 420 = 40.
 */
function toPoints({ x, y, width, height }: Rectangle, page: Sheet): Region {
  return { x, y: page.height - y - height, width, height, unit: 'PDF_PT' };
}

function toShares({ x, y, width, height }: Rectangle, page: Sheet): Region {
  return {
    x: x / page.width,
    y: y / page.height,
    width: width / page.width,
    height: height / page.height,
    unit: 'NORMALIZED',
  };
}
