// Writes the sample files of the import of projects: node --import tsx scripts/writeSamples.mjs
import { mkdirSync, writeFileSync } from 'node:fs';
import { draftPlan } from '../server/project-imports/samples/draftPlan.ts';
import { planBytes } from '../server/project-imports/samples/samplePlan.ts';

const samples = {
  'Entwurf-Ahornhof.pdf': draftPlan,
  'Faserkonzept-Erlenhof.pdf': planBytes,
};

mkdirSync('samples', { recursive: true });
for (const [name, bytes] of Object.entries(samples)) writeFileSync(`samples/${name}`, bytes);
