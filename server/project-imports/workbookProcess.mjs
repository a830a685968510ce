// @ts-check
// Plain JavaScript: it starts faster without the loader that lets the server run TypeScript.
import { posix } from 'node:path';
import { strFromU8, unzipSync } from 'fflate';
import { Parser } from 'saxen';
import { toPlainName } from './toPlainName.mjs';

/**
 * @typedef {import('./readTables.ts').Table} Table
 * @typedef {import('./readTables.ts').TableRequest} TableRequest
 * @typedef {import('../UploadReader.ts').ReaderAnswer<Table>} TableAnswer
 * @typedef {(path: string) => string} Open
 * @typedef {(name: string) => string | undefined} Attribute
 * @typedef {'DATE' | 'TIME' | 'PERCENT' | { start: string, digits: number }} Format How a number is shown: "KVz 007"
 * has a start and three digits.
 * @typedef {{ format: Format, isStruck: boolean }} Style
 * @typedef {{ type: string, style: Style, hasFormula: boolean, result: string | undefined }} Cell
 */

const mostBytes = 100 * 1024 * 1024;
/** Of the sheets that aren't read, to see what they are. */
const mostPeekedBytes = 16 * 1024 * 1024;
/** The title and the headers stand in so much of a sheet. */
const topLength = 100_000;
const longestHeader = 40;
/** Of all cells, with their addresses. A text that many of them share counts for each. */
const mostCharacters = 8_000_000;
const addressLength = 8;
/** Of all sheets. The network of one POP needs some thousands. */
const mostRows = 10_000;
const mostSheets = 1000;
const lastRow = 1_048_576;
const lastColumn = 16_384;
/** @type {Style} */
const plainStyle = { format: { start: '', digits: 0 }, isStruck: false };
const dates = new Intl.DateTimeFormat('de-DE', { timeZone: 'UTC', dateStyle: 'medium' });
/** The namespaces of both editions of the format. */
const namespaces = {
  'http://schemas.openxmlformats.org/spreadsheetml/2006/main': 'x',
  'http://purl.oclc.org/ooxml/spreadsheetml/main': 'x',
  'http://schemas.openxmlformats.org/package/2006/relationships': 'x',
  'http://schemas.openxmlformats.org/officeDocument/2006/relationships': 'r',
  'http://purl.oclc.org/ooxml/officeDocument/relationships': 'r',
};

class Refused extends Error {
  /** @param {'ZIP_BOMB_DETECTED' | 'MACROS_FORBIDDEN' | 'IMPORT_PROJECT_LIMIT'} code */
  constructor(code) {
    super();
    this.code = code;
  }
}

process.once('message', (/** @type {TableRequest} */ request) => {
  for (const content of answer(request)) process.send?.(content);
});

/**
 * @param {TableRequest} request
 * @returns {TableAnswer[]}
 */
function answer(request) {
  try {
    return [...readTables(request).map((part) => ({ part })), 'DONE'];
  } catch (error) {
    if (error instanceof Refused) return [{ refusal: error.code }];
    // Whatever else goes wrong, the file is no workbook. One with a password lies encrypted in a file of another kind.
    const isLocked = Buffer.from(request.bytes).includes('EncryptedPackage', 0, 'utf16le');
    return [{ refusal: isLocked ? 'EXCEL_ENCRYPTED' : 'INVALID_EXCEL_FORMAT' }];
  }
}

/**
 * @param {TableRequest} request
 * @returns {Table[]}
 */
function readTables({ bytes, sheetNames }) {
  const { open, peek } = openArchive(bytes);
  const book = findParts(open, '').find(({ type }) => type === 'officeDocument')?.path ?? '';
  const parts = findParts(open, book);
  const openPart = (/** @type {string} */ type) => open(parts.find((part) => part.type === type)?.path ?? '');
  const { sheets, firstDay } = readBook(open(book));
  if (sheets.length > mostSheets) throw new Refused('IMPORT_PROJECT_LIMIT');
  const texts = readTexts(openPart('sharedStrings'));
  const styles = readStyles(openPart('styles'));

  const wanted = new Set(sheetNames.map(toPlainName));
  let characters = 0;
  let rowCount = 0;
  return sheets.map(({ name, id, isHidden }) => {
    const { path = '' } = parts.find((part) => part.id === id && part.type === 'worksheet') ?? {};
    const isWanted = wanted.has(toPlainName(name));
    /** @type {Map<number, Map<number, string>>} */
    const rows = isWanted ? new Map() : readTop(() => peek(path), texts);
    /** @type {Map<string, string>} */
    const shared = new Map();
    /** @type {Set<string>} */
    const exact = new Set();
    /**
     * By row, how many more of its cells are struck through than not.
     * @type {Map<number, number>}
     */
    const strikes = new Map();
    let formulaCells = 0;
    const add = (/** @type {number} */ row, /** @type {number} */ column, /** @type {string} */ text) => {
      characters += text.length + addressLength;
      const cells = rows.get(row) ?? new Map();
      if (cells.size === 0) rowCount += 1;
      if (characters > mostCharacters || rowCount > mostRows) throw new Refused('IMPORT_PROJECT_LIMIT');
      rows.set(row, cells.set(column, text));
    };
    // The other sheets may be as large as they want.
    readCells(isWanted ? open(path) : '', styles, {
      take(row, column, cell) {
        const { type, style, hasFormula, result } = cell;
        const text = showCell(cell, texts, firstDay).trim();
        // An empty text can be a result, too.
        const isUnknown = hasFormula && (result === undefined || (result === '' && type !== 'str'));
        if (hasFormula) formulaCells += 1;
        if (text !== '' || isUnknown) add(row, column, text);
        if (text !== '') strikes.set(row, (strikes.get(row) ?? 0) + (style.isStruck ? 1 : -1));
        if (type === 'n' && /,\d{3}$/.test(text)) exact.add(`${row},${column}`);
      },
      merge(column, first, last, cells) {
        const text = rows.get(first)?.get(column);
        if (text === undefined) return;
        for (const row of rows.keys()) {
          if (row <= first || row > last) continue;
          add(row, column, text);
          for (const one of [first, row]) shared.set(`${one},${column}`, cells);
        }
      },
    });
    const struckRows = [...strikes].flatMap(([row, surplus]) => (surplus > 0 ? row : []));
    const comments = isWanted ? countComments(open, path) : 0;
    return { name, isHidden, rows, shared, exact, formulaCells, struckRows, comments };
  });
}

/**
 * Gives the files of an archive by their paths, empty where there is none. None gets more room than the archive's list
 * says that it needs. One can also peek at files that may be as large as they want; nothing comes of those that are.
 * @param {Uint8Array} bytes
 * @returns {{ open: Open, peek: (path: string) => string | undefined }}
 */
function openArchive(bytes) {
  /** @type {Map<string, number>} */
  const sizes = new Map();
  unzipSync(bytes, {
    filter({ name, size, originalSize }) {
      const path = toPath(name);
      if (/vbaproject|macrosheets\//.test(path)) throw new Refused('MACROS_FORBIDDEN');
      sizes.set(path, (sizes.get(path) ?? 0) + Math.max(size, originalSize));
      return false;
    },
  });
  const sizeOf = (/** @type {string} */ part) => sizes.get(toPath(part)) ?? 0;
  const unpack = (/** @type {string} */ part) => {
    const path = toPath(part);
    const [file] = Object.values(unzipSync(bytes, { filter: ({ name }) => toPath(name) === path }));
    return file ? strFromU8(file) : '';
  };
  let total = 0;
  let peeked = 0;
  return {
    open(part) {
      total += sizeOf(part);
      if (total > mostBytes) throw new Refused('ZIP_BOMB_DETECTED');
      return unpack(part);
    },
    peek(part) {
      if (peeked + sizeOf(part) > mostPeekedBytes) return undefined;
      peeked += sizeOf(part);
      return unpack(part);
    },
  };
}

/**
 * Some programs write the names of files in another case than where they refer to them, or with backslashes.
 * @param {string} name
 */
function toPath(name) {
  return name.replaceAll('\\', '/').toLowerCase();
}

/**
 * The files that one refers to. The archive itself has an empty path.
 * @param {Open} open
 * @param {string} path
 */
function findParts(open, path) {
  const { dir, base } = posix.parse(path);
  /** @type {{ id: string, type: string, path: string }[]} */
  const parts = [];
  walk(open(posix.join(dir, '_rels', `${base}.rels`)), {
    open(tag, attribute) {
      if (tag !== 'Relationship') return;
      const target = posix.resolve('/', dir, attribute('Target') ?? '').slice(1);
      parts.push({ id: attribute('Id') ?? '', type: posix.basename(attribute('Type') ?? ''), path: target });
    },
  });
  return parts;
}

/**
 * How many cells of a sheet have a comment.
 * @param {Open} open
 * @param {string} sheet
 */
function countComments(open, sheet) {
  let count = 0;
  for (const { type, path } of findParts(open, sheet)) {
    if (type !== 'comments') continue;
    walk(open(path), {
      open(tag) {
        if (tag === 'comment') count += 1;
      },
    });
  }
  return count;
}

/** @param {string} xml */
function readBook(xml) {
  /** @type {{ name: string, id: string, isHidden: boolean }[]} */
  const sheets = [];
  let firstDay = Date.UTC(1899, 11, 30);
  walk(xml, {
    open(tag, attribute) {
      if (tag === 'sheet') {
        const isHidden = (attribute('state') ?? 'visible') !== 'visible';
        sheets.push({ name: attribute('name')?.trim() ?? '', id: attribute('r:id') ?? '', isHidden });
      }
      if (tag === 'workbookPr' && /^(1|true)$/.test(attribute('date1904') ?? '')) {
        firstDay = Date.UTC(1904, 0, 1);
      }
    },
  });
  return { sheets, firstDay };
}

/**
 * The texts that cells share.
 * @param {string} xml
 */
function readTexts(xml) {
  /** @type {string[]} */
  const texts = [];
  let text = '';
  walk(xml, {
    close(tag, content) {
      if (tag === 't') text += content;
      if (tag !== 'si') return;
      texts.push(text);
      text = '';
    },
  });
  return texts;
}

/**
 * The styles of cells: how numbers are shown, and whether the text is struck through.
 * @param {string} xml
 */
function readStyles(xml) {
  /** @type {Map<string, string>} */
  const codes = new Map();
  /** @type {Set<number>} */
  const struckFonts = new Set();
  let fonts = 0;
  /** @type {Style[]} */
  const styles = [];
  /** The list that is being read: others have elements of the same names. */
  let list = '';
  walk(xml, {
    open(tag, attribute) {
      if (tag === 'fonts' || tag === 'cellXfs') list = tag;
      if (tag === 'font' && list === 'fonts') fonts += 1;
      const isStrike = tag === 'strike' && !/^(0|false)$/.test(attribute('val') ?? '');
      if (isStrike && list === 'fonts') struckFonts.add(fonts - 1);
      const id = attribute('numFmtId') ?? '';
      if (tag === 'numFmt') codes.set(id, attribute('formatCode') ?? '');
      if (tag !== 'xf' || list !== 'cellXfs') return;
      const format = readFormat(codes.get(id) ?? builtInCode(Number(id)));
      styles.push({ format, isStruck: struckFonts.has(Number(attribute('fontId') ?? 0)) });
    },
    close(tag) {
      if (tag === list) list = '';
    },
  });
  return styles;
}

/**
 * What the formats mean that files only number.
 * @param {number} id
 */
function builtInCode(id) {
  if (id === 9 || id === 10) return '0%';
  if ((id >= 18 && id <= 21) || (id >= 45 && id <= 47)) return 'h:mm';
  return (id >= 14 && id <= 36) || (id >= 50 && id <= 58) ? 'd.m.yyyy' : '';
}

/**
 * @param {string} code
 * @returns {Format}
 */
function readFormat(code) {
  const [start = ''] = /^("[^"]*"|\\.)*/.exec(code) ?? [];
  const [bare = ''] = code.replace(/"[^"]*"|\[[^\]]*\]|[\\_*]./g, '').split(';');
  const plain = { start: start.replace(/"|\\(.)/g, '$1'), digits: 0 };
  if (/general/i.test(bare)) return plain;
  if (/[dy]/i.test(bare)) return 'DATE';
  if (/[hs:]/i.test(bare)) return 'TIME';
  if (/m/i.test(bare)) return 'DATE';
  if (bare.includes('%')) return 'PERCENT';
  return /^0+$/.test(bare) ? { ...plain, digits: bare.length } : plain;
}

/**
 * @param {string} xml
 * @param {readonly Style[]} styles
 * @param {{
 *   take: (row: number, column: number, cell: Cell) => void,
 *   merge: (column: number, first: number, last: number, cells: string) => void,
 * }} visitor Hears of rows that share a merged cell after all cells.
 */
function readCells(xml, styles, { take, merge }) {
  let row = 0;
  let column = 0;
  /** @type {Cell} */
  let cell;
  // Most of what some programs write are cells that are only formatted.
  const filled = xml.replace(/<c r="[^<>]*\/>/g, '').replace(/<row r="[^<>]*><\/row>/g, '');
  walk(filled, {
    open(tag, attribute) {
      if (tag === 'row') {
        row = Number(attribute('r') ?? row + 1);
        column = 0;
      } else if (tag === 'c') {
        // Some programs leave out where a cell lies that follows another.
        const [, letters, number = row] = /^([A-Z]+)(\d+)$/.exec(attribute('r') ?? '') ?? [];
        row = Number(number);
        column = letters === undefined ? column + 1 : toNumber(letters);
        if (!(row >= 1 && row <= lastRow && column <= lastColumn)) throw new RangeError('no such cell');
        const style = styles[Number(attribute('s') ?? 0)] ?? plainStyle;
        cell = { type: attribute('t') ?? 'n', style, hasFormula: false, result: undefined };
      } else if (tag === 'f') cell.hasFormula = true;
      else if (tag === 'mergeCell') {
        const [cells = '', letters = '', first, last] =
          /^([A-Z]+)(\d+):[A-Z]+(\d+)$/.exec(attribute('ref') ?? '') ?? [];
        merge(toNumber(letters), Number(first), Number(last), cells);
      }
    },
    close(tag, content) {
      if (tag === 'v' || tag === 't') cell.result = (cell.result ?? '') + content;
      if (tag === 'c') take(row, column, cell);
    },
  });
}

/**
 * The texts at the top of a sheet that isn't read, and may be damaged. One that is too large to look at has a row without
 * any.
 * @param {() => string | undefined} peek
 * @param {readonly string[]} texts
 */
function readTop(peek, texts) {
  /** @type {Map<number, Map<number, string>>} */
  const rows = new Map();
  try {
    const xml = peek();
    if (xml === undefined) return rows.set(1, new Map());
    // It mostly ends in the middle of a cell, with an error.
    readCells(xml.slice(0, topLength), [], {
      take(row, column, cell) {
        const text = showCell(cell, texts, 0).trim().slice(0, longestHeader);
        if (text !== '') rows.set(row, (rows.get(row) ?? new Map()).set(column, text));
      },
      merge() {},
    });
  } catch {}
  return rows;
}

/**
 * The number of a column.
 * @param {string} letters
 */
function toNumber(letters) {
  return [...letters].reduce((number, letter) => number * 26 + letter.charCodeAt(0) - 64, 0);
}

/**
 * What the user sees in a cell.
 * @param {Cell} cell
 * @param {readonly string[]} texts
 * @param {number} firstDay
 */
function showCell({ type, style: { format }, result = '' }, texts, firstDay) {
  if (type === 's') return texts[Number(result)] ?? '';
  if (type === 'b') return result === '1' ? 'TRUE' : 'FALSE';
  if (type === 'd') return showDate(Date.parse(result.slice(0, 10))) ?? result;
  const number = Number(result);
  if (type !== 'n' || result.trim() === '' || Number.isNaN(number)) return result;
  const time = firstDay + Math.round(number * 86_400) * 1000;
  if (format === 'DATE') return showDate(time) ?? result;
  if (format === 'TIME') return showDate(time) ? new Date(time).toISOString().slice(11, 16) : result;
  if (format === 'PERCENT') return `${showNumber(number * 100)}%`;
  return format.start + showNumber(number).padStart(format.digits, '0');
}

/**
 * Excel shows fifteen digits at most: 0.3 where 0.30000000000000004 is stored. Three decimals come after a comma: a point
 * could set thousands apart.
 * @param {number} number
 */
function showNumber(number) {
  return String(Number(number.toPrecision(15))).replace(/^(\d{1,3})\.(\d{3})$/, '$1,$2');
}

/** @param {number} time */
function showDate(time) {
  return Math.abs(time) <= 8.64e15 ? dates.format(time) : undefined;
}

/**
 * Tells of each element of some XML: when it opens and, with the text that stands in it, when it closes.
 * @param {string} xml
 * @param {{ open?: (tag: string, attribute: Attribute) => void, close?: (tag: string, text: string) => void }} visitor
 */
function walk(xml, { open, close }) {
  if (xml === '') return;
  let text = '';
  // How an Asian name is pronounced stands beside it.
  let isPhonetic = false;
  new Parser()
    .ns(namespaces)
    .on('error', (error) => {
      throw error;
    })
    .on('openTag', (name, attributes, decode) => {
      text = '';
      if (name === 'x:rPh') isPhonetic = true;
      open?.(name.replace('x:', ''), (key) => {
        const value = attributes()[key];
        return value === undefined ? undefined : decode(value);
      });
    })
    .on('text', (content, decode) => {
      if (!isPhonetic) text += decode(content);
    })
    .on('cdata', (content) => {
      text += content;
    })
    .on('closeTag', (name) => {
      if (name === 'x:rPh') isPhonetic = false;
      close?.(name.replace('x:', ''), text.replace(/_x([\dA-F]{4})_/gi, fromCode));
      text = '';
    })
    .parse(xml);
}

/**
 * Characters that XML can't hold are written by their codes.
 * @param {string} _
 * @param {string} code
 */
function fromCode(_, code) {
  return String.fromCharCode(Number.parseInt(code, 16));
}
