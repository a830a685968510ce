// Writes the sample files for importing projects. Run it with: node --import tsx scripts/writeSamples.mjs
import { mkdirSync, writeFileSync } from 'node:fs';
import { draftPlan } from '../server/project-imports/samples/draftPlan.ts';
import { faultyConcept } from '../server/project-imports/samples/faultyConcept.ts';
import { planBytes } from '../server/project-imports/samples/samplePlan.ts';
import { soundConcept } from '../server/project-imports/samples/soundConcept.ts';
import { twoPopsConcept } from '../server/project-imports/samples/twoPopsConcept.ts';
import { writeWorkbook } from '../server/project-imports/writeWorkbook.ts';

/**
 * File names with their contents. The workbooks are generated from concepts here, before the first
 * file is written, so if generating one fails, the existing samples stay as they are.
 */
const samples = {
  'Entwurf-Ahornhof.pdf': draftPlan,
  'Faserkonzept-Erlenhof.pdf': planBytes,
  'Faserkonzept-Lindenhof.xlsx': await writeWorkbook(soundConcept, 'de'),
  'Faserkonzept-Eschenhof-zwei-PoP.xlsx': await writeWorkbook(twoPopsConcept, 'de'),
  'Faserkonzept-Ulmenhof-Fehler.xlsx': await writeWorkbook(faultyConcept, 'de'),
};

mkdirSync('samples', { recursive: true });
// Replaces files of the same name and leaves others alone: after renaming a sample above, the file
// with the old name has to be deleted by hand.
for (const [name, bytes] of Object.entries(samples)) writeFileSync(`samples/${name}`, bytes);
