import { writePdf } from '../../documents/writePdf.ts';
import { toSheets } from './Concept.ts';
import { drawConcept } from './drawConcept.ts';
import { erlenhof } from './erlenhof.ts';

/** What is recognised in the plan of Erlenhof. */
export const planSheets = toSheets(erlenhof);

const { pages, places } = drawConcept(planSheets);

export { places as planPlaces };

/** The file is identified by its hash, so its bytes must always be the same. */
export const planBytes = writePdf(pages);
