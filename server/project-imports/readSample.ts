/*
 * Prepares the recognised cells of a PDF plan for the import. Review actions are applied to the
 * sheets one after another, each turning them into a changed copy, so later actions see the
 * results of earlier ones. Alongside the sheets, a function is returned that tells where in the
 * document a record was found.
 */
import { COLOR_CODES } from '../../src/core/contracts/enumerations.ts';
import type { Lineage } from '../../src/core/contracts/importModel.ts';
import type { ReviewAction } from '../../src/core/contracts/projectImports.ts';
import { MICRODUCT_COLORS_DE } from '../../src/project-import/shared/microductColors.ts';
import type { ImportChange, ImportSource } from '../records/projectImports.ts';
import { type ColumnOf, letterOf, type SheetName, type Sheets } from '../records/sheets.ts';
import { planPlaces } from './samples/samplePlan.ts';

interface SampleReading {
  /** The cells recognised in the plan, with the corrections of its review. */
  readonly sheets: Sheets;
  /** Returns the place of a record on the pages of the plan. */
  readonly originOf: (key: string) => Partial<Lineage>;
}

export function readSample(
  { sheets, sha256 }: Extract<ImportSource, { kind: 'PDF' }>,
  changes: readonly ImportChange[],
): SampleReading {
  // Other kinds of change don't correct cells and are left out here.
  const actions = changes.flatMap((change) => (change.kind === 'REVIEW' ? [change.action] : []));
  return {
    sheets: actions.reduce(correct, sheets),
    // A key without a known place still gets the facts about the document, but no page or region.
    originOf(key) {
      const place = planPlaces.get(key);
      return {
        sourceType: 'PDF_RECOGNITION',
        sourceDocumentHash: sha256,
        sourceMethod: 'PDF_TEXT_COORDS',
        confidence: 'HIGH',
        ...(place && { pageNumber: place.page, sourceRegion: place.region }),
      };
    },
  };
}

/**
 * Applies one action and returns the sheets, which fits it for use with reduce. Records are found
 * by the number or designation in their cells, not by a key.
 */
function correct(sheets: Sheets, action: ReviewAction): Sheets {
  switch (action.type) {
    case 'UPDATE_SCHACHT_ADDRESS':
      return setCells(sheets, 'Schacht', [['Number', action.schachtNumber]], [['Address', action.address]]);
    case 'UPDATE_CABLE_COLOR': {
      // The two lists must have the same order, since the position of the code selects the German
      // name. Without a colour, the cell is emptied.
      const color = action.color ? MICRODUCT_COLORS_DE[COLOR_CODES.indexOf(action.color)] : undefined;
      const isMeant = [['Designation', action.cableDesignation]] as const;
      return setCells(sheets, 'Cables', isMeant, [['MicroductColor', color ?? '']]);
    }
    case 'UPDATE_KVZ_ACTIVE_BUNDLES': {
      // Cells hold text, so numbers are converted before they are stored or compared.
      const count = String(action.activeBundlesCount);
      return setCells(sheets, 'KVz', [['Number', action.kvzNumber]], [['HeaderBundles', count]]);
    }
    case 'RESOLVE_EVS_CONFLICT_AS_OWNER_RESERVE':
      return keepAsReserve(sheets, action);
    // The remaining actions don't change any cell.
    default:
      return sheets;
  }
}

/** Stores the EVS of a reserve as a mere reference, in the plans of the closure and of the POP. */
function keepAsReserve(
  sheets: Sheets,
  {
    cableDesignation,
    tubeNumber,
    referenceEvsNumber,
  }: Extract<ReviewAction, { type: 'RESOLVE_EVS_CONFLICT_AS_OWNER_RESERVE' }>,
): Sheets {
  const [idColumn, nameColumn] = [letterOf('Cables', 'CableId'), letterOf('Cables', 'Designation')];
  // The action names the cable by its designation, but the splice sheets refer to it by its id.
  const cable = sheets.Cables.find(({ cells }) => cells[nameColumn] === cableDesignation);
  const cableId = cable?.cells[idColumn] ?? '';
  const tube = String(tubeNumber);
  // Without a reference, the cells for the EVS are emptied.
  const evs = referenceEvsNumber === null ? '' : String(referenceEvsNumber);
  const inClosure = setCells(
    sheets,
    'SpliceMap',
    [
      ['OutgoingCableId', cableId],
      ['OutgoingBd', tube],
    ],
    [
      ['ReferenceEvs', evs],
      ['ReviewStatus', 'CONFIRMED'],
    ],
  );
  // Must build on inClosure. Starting from sheets again would lose the change to SpliceMap.
  return setCells(
    inClosure,
    'EVSSpliceMap',
    [
      ['CableId', cableId],
      ['HkBd', tube],
    ],
    [['EvsNumber', evs]],
  );
}

/**
 * Pairs a column with a text, either to find rows or to fill them. The type parameter admits only
 * columns of the given sheet.
 */
type Cells<Sheet extends SheetName> = readonly (readonly [column: ColumnOf<Sheet>, text: string])[];

/** Fills cells in all rows that contain the given values. */
function setCells<Sheet extends SheetName>(
  sheets: Sheets,
  sheet: Sheet,
  isMeant: Cells<Sheet>,
  filled: Cells<Sheet>,
): Sheets {
  // The cells of a row are stored by column letter, so the headings are translated first.
  const changed = Object.fromEntries(filled.map(([column, text]) => [letterOf(sheet, column), text]));
  // Copies the sheet and the rows that change, and leaves the given sheets untouched. If no row
  // matches, the contents stay the same.
  return {
    ...sheets,
    [sheet]: sheets[sheet].map((row) =>
      isMeant.every(([column, text]) => row.cells[letterOf(sheet, column)] === text)
        ? { ...row, cells: { ...row.cells, ...changed } }
        : row,
    ),
  };
}
