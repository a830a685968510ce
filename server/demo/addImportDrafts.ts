/*
 * Adds ten imports, from the oldest to the newest, and takes some of them further: three have
 * ended, and others have been partly reviewed. Workbooks are made from sample concepts and PDFs
 * from sample bytes, and both become records through `addImport`. The demo site must exist,
 * because the applied import refers to it.
 */
import type { Change } from '../Change.ts';
import { addImport, changeImport, touchImport } from '../project-imports/changeImport.ts';
import { madePopKey } from '../project-imports/foldPopReviews.ts';
import { hashFile } from '../project-imports/hashFile.ts';
import { recognisePdf } from '../project-imports/recognisePdf.ts';
import { type Concept, toWorkbook } from '../project-imports/samples/Concept.ts';
import { draftPlan } from '../project-imports/samples/draftPlan.ts';
import { faultyConcept } from '../project-imports/samples/faultyConcept.ts';
import { planBytes } from '../project-imports/samples/samplePlan.ts';
import { soundConcept } from '../project-imports/samples/soundConcept.ts';
import { twoPopsConcept } from '../project-imports/samples/twoPopsConcept.ts';
import { writeIssue } from '../project-imports/writeIssue.ts';
import { found } from '../Refusal.ts';
import type { ImportRecord } from '../records/projectImports.ts';
import type { Demo } from './Demo.ts';
import { mendPartly } from './mendPartly.ts';

/** Adds imports of whole projects, in every stage. */
export function addImportDrafts(demo: Demo): void {
  const { by, office, site } = demo;

  const imported = addWorkbook(demo, 34, named('Auenviertel'), 'Faserkonzept Auenviertel.xlsx');
  end(imported, 'APPLIED', by(office, 33));
  // Links the import to the demo site. The counts are written out here and not taken from the
  // site, so they don't follow changes to it.
  imported.applied = {
    projectId: site.id,
    counts: {
      ...{ kvzs: 3, muffes: 3, evsUnits: 2, cables: 6, kvzChecklists: 3, muffeChecklists: 3 },
      ...{ muffeAssignments: 10, popAssignments: 8, muffeReserves: 6, popReserves: 2 },
    },
  };

  const cancelled = addWorkbook(demo, 21, named('Weidengrund'), 'Weidengrund Entwurf 1.xlsx');
  end(cancelled, 'CANCELLED', by(office, 20));

  const failed = addWorkbook(demo, 12, named('Schlossgarten'), 'Faserkonzept Schlossgarten.xlsx');
  end(failed, 'FAILED', by(office, 11));
  // Added after the import has ended. The message is written in German and points to row 3 of the
  // sheet KVz.
  failed.failureReason = writeIssue(
    'de',
    'RECORD_REFUSED',
    { code: 'CONFLICT' },
    { sheet: 'KVz', rows: [3] },
  );

  addPlan(demo, 8, draftPlan, 'Entwurf Ahornhof.pdf');
  addWorkbook(demo, 5, named('Lindenhof'), 'Faserkonzept Lindenhof.xlsx');

  // The empty sheet leaves the project without a POP. The review below fills the gap by confirming
  // one under `madePopKey`. Mühlenblick has the same gap, but no review.
  const withoutPop = { ...named('Kastanienhof'), PoP: [] };
  const inProgress = addWorkbook(demo, 3, withoutPop, 'Kastanienhof ohne PoP.xlsx');
  changeImport(inProgress, by(office, 2), {
    kind: 'POP',
    review: {
      decision: 'CONFIRM',
      nodeId: madePopKey,
      designation: 'PoP Kastanienhof',
      address: 'Kastanienallee 1, Musterstadt',
      physicalType: 'POP',
    },
  });

  addPlan(demo, 2, planBytes, 'Faserkonzept Erlenhof.pdf');
  addWorkbook(demo, 1, { ...named('Mühlenblick'), PoP: [] }, 'Faserkonzept Mühlenblick.xlsx');
  addWorkbook(demo, 1, twoPopsConcept, 'Faserkonzept Eschenhof.xlsx');
  // The faulty sample is added today, and some of it is then mended.
  mendPartly(demo, addWorkbook(demo, 0, faultyConcept, 'Faserkonzept Ulmenhof.xlsx'));
}

/**
 * Sets the final status and then marks the import as touched by the change that ended it.
 */
function end(draft: ImportRecord, status: 'APPLIED' | 'CANCELLED' | 'FAILED', change: Change): void {
  draft.status = status;
  touchImport(draft, change);
}

/**
 * Copies the sound sample under another project name, without changing the sample itself. The
 * first cell of the first row is replaced and the other cells are kept. If there is no such row,
 * the new one holds just the name.
 */
function named(projectName: string): Concept {
  const [[, ...rest] = []] = soundConcept.ProjectInfo;
  return { ...soundConcept, ProjectInfo: [[projectName, ...rest]] };
}

function addWorkbook(
  { records, company, office, by }: Demo,
  daysAgo: number,
  concept: Concept,
  fileName: string,
): ImportRecord {
  return addImport(records, company.id, by(office, daysAgo), toWorkbook(concept, fileName));
}

/**
 * The PDF is recognised by its hash alone, so the bytes have to be those of a known sample. They
 * are stored under the id of the import, which is why the record is added first.
 */
function addPlan(
  { records, files, company, office, by }: Demo,
  daysAgo: number,
  bytes: Buffer,
  fileName: string,
) {
  const sha256 = hashFile(bytes);
  const source = { fileName, sha256, byteCount: bytes.length, ...found(recognisePdf(sha256)) };
  const { id } = addImport(records, company.id, by(office, daysAgo), source);
  files.write('imports', id, bytes);
}
