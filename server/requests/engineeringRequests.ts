import { request } from '../http/request.ts';
import { describeReview } from '../project-imports/engineering/describeReview.ts';
import { languageOf } from './importRequests.ts';
import { workbookOf } from './readCorrection.ts';

/** The engineering review of an imported workbook. */
export const engineeringRequests = [
  request('GET /project-imports/:sessionId/engineering-review', { adminOnly: true }, (call) =>
    describeReview(workbookOf(call), languageOf(call)),
  ),
];
