import { writePdf } from '../../documents/writePdf.ts';
import { toSheets } from './Concept.ts';
import { drawConcept } from './drawConcept.ts';
import { erlenhof } from './erlenhof.ts';

/** What the service reads in the plan of Erlenhof. */
export const planSheets = toSheets(erlenhof);

const { pages, places } = drawConcept(planSheets);

export { places as planPlaces };

/** The same file every time, so that its bytes tell it. */
export const planBytes = writePdf(pages);
