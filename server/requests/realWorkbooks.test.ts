/*
 * Takes Excel files through a complete import and compares the project that it creates with a
 * description in text. Each entry of workbooks names a file, the issues it must cause, the
 * corrections and the expected project, and one test runs for each entry. The steps are preview,
 * correction, approval and application, and each uses values from an earlier answer, such as the
 * version, the hash or the id of the project. nameIssue and describeProject turn issues and
 * records into short lines, so a failed comparison can be read directly.
 */
import { readFileSync } from 'node:fs';
import { afterAll, beforeAll, expect, test } from 'vitest';
import type { ImportIssue } from '../../src/core/contracts/importModel.ts';
import { ImportSession } from '../../src/core/contracts/projectImports.ts';
import { found } from '../Refusal.ts';
import type { ProjectRecord } from '../records/project.ts';
import { type StartedServer, startServer } from '../startServer.ts';
import { TestClient } from '../TestClient.ts';

let server: StartedServer;
let office: TestClient;
// All workbooks use the same server. They don't disturb each other, because each test looks up its
// project by the id that it gets when the import is applied.
beforeAll(async () => {
  server = await startServer({ forTests: true });
  office = await TestClient.signedIn(server.address, 'office');
});
afterAll(() => server.close());

/**
 * The row is counted as in the issues, and the column is its letter in the sheet. For example,
 * Cables, 4, J, 1420 settles "NUMBER_AMBIGUOUS Cables!4 DesignLengthMeters" in the first workbook.
 * An empty value clears the cell.
 */
type Correction = readonly [sheet: string, row: number, column: string, value: string];

/** Workbooks as people and programs create them from the template, including mistakes in their cells. */
const workbooks: readonly {
  /**
   * The file in the workbooks folder beside this test. The name is also sent with the upload and
   * appears in the title of the test.
   */
  readonly name: string;
  /**
   * Lists the errors first and then the warnings, in the order in which the server reports them.
   * Each has the form that nameIssue produces.
   */
  readonly issues: readonly string[];
  /**
   * Must remove all errors. Warnings may remain, because the approval acknowledges them.
   */
  readonly corrections: readonly Correction[];
  /**
   * One line for each record, in the order of describeProject. Values that are missing are left
   * out, so the same place in two lines can hold different fields. Indentation doesn't matter.
   */
  readonly project: string;
}[] = [
  {
    name: 'writtenByScript.xlsx',
    issues: [
      'PROJECT_REPEATED ProjectInfo!3 ProjectName',
      'ERROR_VALUE KVz!3 Address',
      'NUMBER_AMBIGUOUS Cables!4 DesignLengthMeters',
      'VALUE_MISSING Cables!7 RezizCount',
      'AMBIGUOUS_EVS_VALUE EVSSpliceMap!2 FiberRange',
      'ERROR_VALUE Muffe!2 Note',
      'FORMULAS_WITHOUT_RESULT Cables!7 RezizCount',
      'FORMULAS_WITHOUT_RESULT Cables!8 DesignLengthMeters',
      'CONDUIT_NO_MICRODUCT_COLOR Cables!8 MicroductColor',
      'HOUSE_DROP_NO_OUTGOING_CABLE SpliceMap!14,15 OutgoingCableId',
    ],
    corrections: [
      ['ProjectInfo', 3, 'A', ''],
      ['ProjectInfo', 3, 'B', ''],
      ['KVz', 3, 'C', 'Bahnhofstraße 14'],
      ['Cables', 4, 'J', '1420'],
      ['Cables', 7, 'C', '24'],
      ['Cables', 8, 'J', '310'],
      ['EVSSpliceMap', 2, 'E', '1–12'],
    ],
    project: `
      Lindenhof | Musterstadt | Konzeptversion: 01.03.2026 · Auftraggeber: Stadtwerke Musterstadt · Planung: Planungsbüro Nord
      PoP-01 | POP | Bahnhofstraße 1, Musterstadt
      EVS 1 | PoP-01 | Panel: 1
      EVS 2 | PoP-01 | Panel: 1
      S-101 | Lindenweg 2, Musterstadt
      S-102 | Lindenweg 20, Musterstadt
      S-103 | Ahornweg 1, Musterstadt | HA: 2 · WE: 6
      M1 | S-101
      M2 | S-102
      M3 | S-103 | HK 3/1 → Ahornweg 3 | HK 3/2 → Ahornweg 5
      KVz 201 | Lindenweg 8, Musterstadt | 2 | Gehäuse: Gr. 1 · HA: 12 · WE: 20
      KVz 202 | Bahnhofstraße 14, Musterstadt | 2 | Gehäuse: Gr. 1 · HA: 10 · WE: 18
      KVz 203 | Lindenweg 16, Musterstadt | 1 | Gehäuse: Gr. 1 · HA: 6 · WE: 9
      HK 1 | PoP-01 → M1 | 96 | BLACK | Mikrorohr: 7x14 rot · Planlänge: 1420 m
      HK 2 | M1 → M2 | 48 | BLACK | Mikrorohr: 7x14 grün · Planlänge: 260 m
      HK 3 | M2 → M3 | 48 | BLACK | Mikrorohr: 7x14 blau · Planlänge: 180 m
      VK 201 | M1 → KVz 201 | 24 | BLACK | Mikrorohr: 12x7 gelb · Planlänge: 95 m
      VK 202 | PoP-01 → KVz 202 | 24 | BLACK | Mikrorohr: DN50 · Planlänge: 310 m
      VK 203 | KVz 201 → KVz 203 | 12 | BLACK | Mikrorohr: 12x7 weiß · Planlänge: 120 m
      M3 | HK 3/1 Reserve | HA: Ahornweg 3
      M3 | HK 3/2 Reserve | HA: Ahornweg 5
      M3 | HK 3/3 Reserve
      M3 | HK 3/4 Reserve
      M2 | HK 2/1 → HK 3/1
      M2 | HK 2/2 → HK 3/2
      M2 | HK 2/3 → HK 3/3
      M2 | HK 2/4 → HK 3/4
      M1 | HK 1/1 → VK 201/1
      M1 | HK 1/2 → VK 201/2
      M1 | HK 1/3 → HK 2/1
      M1 | HK 1/4 → HK 2/2
      M1 | HK 1/5 → HK 2/3
      M1 | HK 1/6 → HK 2/4
      M1 | HK 1/7 Reserve
      M1 | HK 1/8 Reserve
      PoP-01 | HK 1/1 → EVS 1 1A
      PoP-01 | HK 1/2 → EVS 1 1B
      PoP-01 | HK 1/3 → EVS 1 2A
      PoP-01 | HK 1/4 → EVS 1 2B
      PoP-01 | HK 1/5 → EVS 1 3A
      PoP-01 | HK 1/6 → EVS 1 3B
      PoP-01 | VK 202/1 → EVS 2 1A
      PoP-01 | VK 202/2 → EVS 2 1B
      PoP-01 | HK 1/7 Reserve
      PoP-01 | HK 1/8 Reserve`,
  },
  {
    name: 'savedByOtherOffice.xlsx',
    issues: [
      'PROJECT_REPEATED ProjectInfo!3 ProjectName',
      'ERROR_VALUE KVz!3 Address',
      'NUMBER_AMBIGUOUS Cables!2 DesignLengthMeters',
      'ERROR_VALUE Cables!3 CableColor',
      'AMBIGUOUS_EVS_VALUE EVSSpliceMap!4 FiberRange',
      'ACTIVE_SPLICE_MISSING_POP_EVS EVSSpliceMap!6 EvsNumber',
    ],
    corrections: [
      ['ProjectInfo', 3, 'A', ''],
      ['ProjectInfo', 3, 'B', ''],
      ['ProjectInfo', 3, 'C', ''],
      ['KVz', 3, 'C', 'Birkenweg 31'],
      ['Cables', 2, 'J', '1420'],
      ['Cables', 3, 'E', 'schwarz'],
      ['EVSSpliceMap', 4, 'E', ''],
      ['EVSSpliceMap', 6, 'A', 'E-1'],
    ],
    project: `
      Birkenweg | Musterstadt | Konzeptversion: 1.0 · Auftraggeber: Stadtwerke Musterstadt · Planung: Planungsbüro Süd
      MFG-07 | MFG | Kirchplatz 2, Musterstadt
      EVS 1 | MFG-07 | Panel: 1
      KVz 701 | Birkenweg 4, Musterstadt | 2 | Gehäuse: Gr. 1 · HA: 11 · WE: 19
      KVz 702 | Birkenweg 31, Musterstadt | 1 | Schlüssel beim Hausmeister | Gehäuse: Gr. 1 · HA: 5 · WE: 8
      VK 701 | MFG-07 → KVz 701 | 24 | BLACK | Mikrorohr: 12x7 gelb · Planlänge: 1420 m
      VK 702 | MFG-07 → KVz 702 | 12 | BLACK | Mikrorohr: 12x7 weiß · Planlänge: 310 m
      MFG-07 | VK 701/1 → EVS 1 1A
      MFG-07 | VK 701/2 → EVS 1 1B
      MFG-07 | VK 702/1 → EVS 1 2A`,
  },
  {
    // The texts were pasted from letters and other spreadsheets, and the last row of KVz contains only totals.
    name: 'pastedTogether.xlsx',
    issues: [
      'NUMBER_SHARED KVz!2 HaCount',
      'NUMBER_SHARED KVz!3 HaCount',
      'DATE_FOR_NAME KVz!4 Number',
      'KVZ_WITHOUT_CABLE KVz!5 KvzId',
      'ADDRESS_MISSING KVz!5 Address',
      'VALUE_MISSING KVz!5 Number',
      'VALUE_MISSING KVz!5 PlannedCassettes',
      'NUMBER_AMBIGUOUS Cables!2 DesignLengthMeters',
      'NUMBER_SHARED Cables!3 DesignLengthMeters',
      'NUMBER_SHARED Cables!4 DesignLengthMeters',
      'FORMULAS_WITHOUT_RESULT KVz!5 PlannedCassettes',
      'FORMULAS_WITHOUT_RESULT KVz!5 HaCount',
      'FORMULAS_WITHOUT_RESULT KVz!5 WeCount',
      'COLUMNS_UNKNOWN KVz!undefined undefined',
    ],
    corrections: [
      ['KVz', 2, 'I', '4'],
      ['KVz', 3, 'I', '3'],
      ['KVz', 4, 'B', '1-2'],
      ['KVz', 5, 'A', ''],
      ['KVz', 5, 'F', ''],
      ['KVz', 5, 'I', ''],
      ['KVz', 5, 'J', ''],
      ['Cables', 2, 'J', '1420'],
      ['Cables', 3, 'J', '200'],
      ['Cables', 4, 'J', '213'],
    ],
    project: `
      Eschenhof | Musterstadt | Zweiter | Bauabschnitt | Konzeptversion: 3.2 · Auftraggeber: Stadtwerke Musterstadt · Planung: Planungsbüro Süd
      PoP 08 | POP | Marktplatz 3, Musterstadt
      EVS 1 | PoP 08 | Panel: 4
      S-801 | Eschenweg 2, Musterstadt
      M1 | S-801
      KVz 801 | Eschenweg 8, Musterstadt | 1 | HA: 4 · WE: 12
      KVz 802 | Grüner Weg 4, Musterstadt | 1 | HA: 3 · WE: 9
      1-2 | Eschenweg 30, Musterstadt | 1 | HA: 5 · WE: 8
      HK 1 | PoP 08 → M1 | 72 | BLACK | Querung nur nachts | Mikrorohr: 7x14 grün · Planlänge: 1420 m
      VK 801 | M1 → KVz 801 | 12 | BLACK | Mikrorohr: 12x7 gelb · Planlänge: 200 m
      VK 802 | M1 → KVz 802 | 12 | BLACK | Zweites Rohr frei | Durch Garten 6 | Mikrorohr: 12x7 weiß · Planlänge: 213 m
      VK 803 | M1 → 1-2 | 12 | BLACK | Mikrorohr: 12x7 rosa · Planlänge: 101 m
      M1 | HK 1/1 → VK 801/1
      M1 | HK 1/2 → VK 802/1
      M1 | HK 1/3 → VK 803/1
      M1 | HK 1/4 Reserve | KVz 801
      M1 | HK 1/5 Reserve | KVz · 1-2 | Für den Anbau
      M1 | HK 1/6 Reserve
      PoP 08 | HK 1/1 → EVS 1 1A
      PoP 08 | HK 1/2 → EVS 1 1B
      PoP 08 | HK 1/3 → EVS 1 2A
      PoP 08 | HK 1/4 Reserve
      PoP 08 | HK 1/5 Reserve
      PoP 08 | HK 1/6 Reserve`,
  },
];

test.each(workbooks)(
  'reports the mistakes in $name, and creates the described project after their correction',
  async (workbook) => {
    // The path is relative to this file, so the test doesn't depend on the directory it is started
    // from.
    const bytes = readFileSync(new URL(`workbooks/${workbook.name}`, import.meta.url));
    const session = await upload(bytes, workbook.name);
    const { sessionId } = session;
    // The comparison covers the order and the number of issues, so an additional warning also
    // makes the test fail.
    expect([...session.errors, ...session.warnings].map(nameIssue)).toEqual(workbook.issues);

    const mended = await correct(session, workbook.corrections);
    // Only the errors must be gone. An empty list also shows that the corrections caused no new
    // ones.
    expect(mended.errors.map(nameIssue)).toEqual([]);
    const approval = { warningsAcknowledged: true, targetPlanStatus: 'APPROVED' };
    // The hash must come from the corrected session. The corrections have changed the model, so
    // the hash of the first answer no longer describes what is approved.
    const { normalizedModelHash } = mended;
    // The answer isn't checked here. If the approval fails, the import can't be applied, and the
    // test stops below because there is no project.
    await office.send('POST', `/project-imports/${sessionId}/approve`, { ...approval, normalizedModelHash });
    // The same key is used for all workbooks, but with a different session each time, and each
    // must still create a project of its own.
    const { body } = await office.send('POST', `/project-imports/${sessionId}/apply`, {
      idempotencyKey: 'key',
    });
    const project = found(server.store.records.projects.get(body.projectId));
    // The split removes each line break together with the indentation that follows it, and trim
    // removes the break before the first line. What remains is one text for each record.
    expect(describeProject(project)).toEqual(workbook.project.trim().split(/\n\s*/));
  },
);

async function upload(bytes: Buffer, name: string): Promise<ImportSession> {
  // The file is the whole body of the request, so its name has to be sent in a header.
  const answer = await office.send(
    'POST',
    '/project-imports/excel/preview',
    new Blob([new Uint8Array(bytes)]),
    {
      'Content-Type': 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet',
      'X-Import-Filename': name,
    },
  );
  return ImportSession.parse(answer.body);
}

async function correct(
  { sessionId, version, normalizedModelHash }: ImportSession,
  corrections: readonly Correction[],
): Promise<ImportSession> {
  // The version and the hash tell the server which state the corrections are based on. All edits
  // go in one request, so there is no need to read a new version between them.
  const answer = await office.send('POST', `/project-imports/${sessionId}/excel-corrections/batch`, {
    ...{
      expectedVersion: version,
      expectedModelHash: normalizedModelHash,
      reason: 'Mit dem Plan verglichen',
    },
    edits: corrections.map(([sheet, row, column, value]) => ({ sheet, row, column, value })),
  });
  // The answer to a refused correction isn't a session, so the test fails here and not in a later
  // step.
  return ImportSession.parse(answer.body);
}

function nameIssue({ code, details = {} }: ImportIssue): string {
  // An issue that concerns several rows names them all, as in "SpliceMap!14,15", and otherwise its
  // single row is used. Details that an issue lacks appear as "undefined", which the expected
  // texts contain too, for example "COLUMNS_UNKNOWN KVz!undefined undefined".
  return `${code} ${details.sheet}!${details.rows ?? details.row} ${details.column}`;
}

/** Describes everything in a new project, with one line for each record. */
function describeProject(project: ProjectRecord): string[] {
  const { pops, evs, schachts, muffen, kvz, cables, tubes, plans } = project;
  // The ends of cables and the owners of plans refer to a POP, a Muffe or a KVz by id. A single
  // map finds the name for any of them, without looking at the kind.
  const points = new Map([
    ...[...pops.values()].map(({ id, designation }) => [id, designation] as const),
    ...[...muffen.values()].map(({ id, designation }) => [id, designation] as const),
    ...[...kvz.values()].map(({ id, number }) => [id, number] as const),
  ]);
  // Gives a name such as "HK 1/3", the cable and the number of the tube. Without a tube the result
  // is undefined, so that the caller can use the position in an EVS instead.
  const nameTube = (id: string | null) => {
    const tube = tubes.get(id ?? '');
    return tube && `${cables.get(tube.cableId)?.cableDesignation}/${tube.number}`;
  };
  // Gives a name such as "EVS 1 2A", for position A in cassette 2. An assignment contains only the
  // ids of the EVS and the position, so the cassette is the one whose positions include that id.
  // If something isn't found, the text contains "undefined" and the comparison fails.
  const namePosition = (evsId: string | null, positionId: string | null) => {
    const unit = evs.get(evsId ?? '');
    const cassette = unit?.cassettes.find(({ positions }) => positions.some(({ id }) => id === positionId));
    return `EVS ${unit?.number} ${cassette?.number}${cassette?.positions.find(({ id }) => id === positionId)?.code}`;
  };
  // The kinds of records have a fixed order here, and within a kind the records follow the order
  // in which they were added to the project. The expected text therefore also checks the order in
  // which the import creates them. An assignment is shown with its target tube if it has one, and
  // otherwise with its position in an EVS. The reserves of a plan come after its assignments.
  const lines = [
    [project.name, project.locality, project.description],
    ...[...pops.values()].map((pop) => [pop.designation, pop.physicalType, pop.address, pop.note]),
    ...[...evs.values()].map((unit) => [`EVS ${unit.number}`, points.get(unit.popId), unit.note]),
    ...[...schachts.values()].map((schacht) => [schacht.number, schacht.address, schacht.note]),
    ...[...muffen.values()].map((muffe) => [
      muffe.designation,
      schachts.get(muffe.schachtId)?.number,
      ...muffe.houseDrops.map((drop) => `${drop.sourceCable}/${drop.sourceTube} → ${drop.targetLabel}`),
    ]),
    ...[...kvz.values()].map((cabinet) => [
      cabinet.number,
      cabinet.address,
      cabinet.plannedCassettes,
      cabinet.note,
    ]),
    ...[...cables.values()].map((cable) => [
      cable.cableDesignation,
      cable.ends.map(({ point }) => points.get(point.id)).join(' → '),
      cable.rezizCount,
      cable.cableColor,
      cable.cableNote,
    ]),
    ...[...plans.values()].flatMap(({ ownerId, assignments, reserves }) => [
      ...assignments.map(({ sourceTubeId, targetTubeId, evsId, positionId }) => [
        points.get(ownerId),
        `${nameTube(sourceTubeId)} → ${nameTube(targetTubeId) ?? namePosition(evsId, positionId)}`,
      ]),
      ...reserves.map(({ tubeId, note }) => [points.get(ownerId), `${nameTube(tubeId)} Reserve`, note]),
    ]),
  ];
  // Only null and undefined are left out, so a 0 or an empty text would still be visible. Notes
  // can have several lines, but the expected text is split at line breaks, so a break inside a
  // value becomes another separator. That is why the line of KVz 702 has its remark and "Gehäuse:
  // Gr. 1" as two parts.
  return lines.map((line) =>
    line
      .filter((part) => part !== null && part !== undefined)
      .join(' | ')
      .replaceAll('\n', ' | '),
  );
}
