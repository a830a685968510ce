// @ts-check
// Plain JavaScript, so that each upload is read without first starting the TypeScript loader.
// Doesn't use the installed `read-excel-file`: it reads errors and formulas without a result as empty cells, and
// reports no merged cells, strikethrough or comments.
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
 * has the start "KVz " and three digits.
 * @typedef {{ format: Format, isStruck: boolean }} Style
 * @typedef {{ type: string, style: Style, hasFormula: boolean, result: string | undefined }} Cell
 */

const mostBytes = 100 * 1024 * 1024;
/** Limit for looking into the sheets that aren't read. */
const mostPeekedBytes = 16 * 1024 * 1024;
/** Characters of a sheet's XML that contain its title and headers. */
const topLength = 100_000;
const longestHeader = 40;
/** Limit for all cells, including their addresses. A shared text counts for each cell that uses it. */
const mostCharacters = 8_000_000;
const addressLength = 8;
/** Limit for all sheets together. The network of one POP needs a few thousand rows. */
const mostRows = 10_000;
const mostSheets = 1000;
const lastRow = 1_048_576;
const lastColumn = 16_384;
/** @type {Style} */
const plainStyle = { format: { start: '', digits: 0 }, isStruck: false };
const dates = new Intl.DateTimeFormat('de-DE', { timeZone: 'UTC', dateStyle: 'medium' });
/** XML namespaces of both editions of the file format, with their prefixes in this file. */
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
    // Any other error means that the file isn't a workbook, or that it has a password: then the workbook is encrypted
    // inside a file of another format.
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
     * By row, the number of cells that are struck through minus the number of the others.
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
    // Other sheets aren't read, so their size doesn't matter.
    readCells(isWanted ? open(path) : '', styles, {
      take(row, column, cell) {
        const { type, style, hasFormula, result } = cell;
        const text = showCell(cell, texts, firstDay).trim();
        // An empty text is a valid result as well.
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
 * Returns two functions that unpack a file by its path, or return an empty string if it doesn't exist. If the files
 * become too large, `open` refuses the workbook, and `peek` returns undefined. Relies on the sizes in the archive's
 * directory, since a file is never unpacked beyond its size there.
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
 * Normalizes a path, since some programs write it with backslashes, or in another case than the references to it.
 * @param {string} name
 */
function toPath(name) {
  return name.replaceAll('\\', '/').toLowerCase();
}

/**
 * Returns the files to which a file refers. An empty path stands for the archive itself.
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
 * Returns the number of a sheet's cells that have a comment.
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
 * Returns the texts to which cells refer by their index.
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
 * Returns the styles of cells: how numbers are shown, and whether the text is struck through.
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
  /** The list that is being read, since other lists have elements with the same names. */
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
 * Returns the pattern of a built-in format, which files identify only by its number.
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
 * }} visitor `merge` is called after all cells have been read.
 */
function readCells(xml, styles, { take, merge }) {
  let row = 0;
  let column = 0;
  /** @type {Cell} */
  let cell;
  // Removes empty cells that only have a format: some programs write a great many of them.
  const filled = xml.replace(/<c r="[^<>]*\/>/g, '').replace(/<row r="[^<>]*><\/row>/g, '');
  walk(filled, {
    open(tag, attribute) {
      if (tag === 'row') {
        row = Number(attribute('r') ?? row + 1);
        column = 0;
      } else if (tag === 'c') {
        // Some programs omit the address of a cell that directly follows another.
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
 * Returns the texts at the top of a sheet that isn't read, and may be damaged. If the sheet is too large to unpack,
 * returns one empty row, so that the sheet doesn't count as empty.
 * @param {() => string | undefined} peek
 * @param {readonly string[]} texts
 */
function readTop(peek, texts) {
  /** @type {Map<number, Map<number, string>>} */
  const rows = new Map();
  try {
    const xml = peek();
    if (xml === undefined) return rows.set(1, new Map());
    // Mostly throws at the end, since the XML is cut off in the middle of a cell.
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
 * Returns the number of a column, starting with 1.
 * @param {string} letters
 */
function toNumber(letters) {
  return [...letters].reduce((number, letter) => number * 26 + letter.charCodeAt(0) - 64, 0);
}

/**
 * Returns the text that a spreadsheet shows in a cell.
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
 * Writes a number with at most fifteen digits, like Excel: 0.3 for a stored 0.30000000000000004. Three decimals
 * follow a comma, since a point could be read as a separator of thousands.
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
 * Calls the visitor when an element of the XML opens, and when it closes, with the text that it contains.
 * @param {string} xml
 * @param {{ open?: (tag: string, attribute: Attribute) => void, close?: (tag: string, text: string) => void }} visitor
 */
function walk(xml, { open, close }) {
  if (xml === '') return;
  let text = '';
  // Asian names can have a pronunciation guide beside them, which isn't part of the text.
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
 * Decodes a character that XML can't contain, and which is therefore written as its code.
 * @param {string} _
 * @param {string} code
 */
function fromCode(_, code) {
  return String.fromCharCode(Number.parseInt(code, 16));
}
