import type { RequestDefinition } from '../http/request.ts';
import { accountRequests } from './accountRequests.ts';
import { allocationRequests } from './allocationRequests.ts';
import { analysisRequests } from './analysisRequests.ts';
import { applicationRequests } from './applicationRequests.ts';
import { appUpdateRequests } from './appUpdateRequests.ts';
import { auditRequests } from './auditRequests.ts';
import { bundleRequests } from './bundleRequests.ts';
import { cableRequests } from './cableRequests.ts';
import { cloudRequests } from './cloudRequests.ts';
import { commentRequests } from './commentRequests.ts';
import { companyRequests } from './companyRequests.ts';
import { conflictRequests } from './conflictRequests.ts';
import { documentRequests } from './documentRequests.ts';
import { editRequests } from './editRequests.ts';
import { employeeRequests } from './employeeRequests.ts';
import { engineeringRequests } from './engineeringRequests.ts';
import { entryRequests } from './entryRequests.ts';
import { historyRequests } from './historyRequests.ts';
import { importApprovalRequests } from './importApprovalRequests.ts';
import { importRequests } from './importRequests.ts';
import { importReviewRequests } from './importReviewRequests.ts';
import { kvzRequests } from './kvzRequests.ts';
import { manualRequests } from './manualRequests.ts';
import { mapRequests } from './mapRequests.ts';
import { materialRequests } from './materialRequests.ts';
import { memberRequests } from './memberRequests.ts';
import { muffeRequests } from './muffeRequests.ts';
import { offlineRequests } from './offlineRequests.ts';
import { pairProposalRequests } from './pairProposalRequests.ts';
import { periodReportRequests } from './periodReportRequests.ts';
import { photoRequests } from './photoRequests.ts';
import { photoStorageRequests } from './photoStorageRequests.ts';
import { planningRequests } from './planningRequests.ts';
import { planRequests } from './planRequests.ts';
import { popAssignmentRequests } from './popAssignmentRequests.ts';
import { popPlacementRequests } from './popPlacementRequests.ts';
import { popRequests } from './popRequests.ts';
import { projectRequests } from './projectRequests.ts';
import { proposalRequests } from './proposalRequests.ts';
import { referenceRequests } from './referenceRequests.ts';
import { regionRequests } from './regionRequests.ts';
import { reportRequests } from './reportRequests.ts';
import { schachtRequests } from './schachtRequests.ts';
import { searchRequests } from './searchRequests.ts';
import { sourceDocumentRequests } from './sourceDocumentRequests.ts';
import { spliceRequests } from './spliceRequests.ts';
import { technicalChangeRequests } from './technicalChangeRequests.ts';
import { topologyRequests } from './topologyRequests.ts';
import { traceRequests } from './traceRequests.ts';
import { trashRequests } from './trashRequests.ts';
import { workbookRequests } from './workbookRequests.ts';
import { workRequests } from './workRequests.ts';
import { workspaceRequests } from './workspaceRequests.ts';

/** All requests that the server answers. Each list covers one topic. */
export const allRequests: readonly RequestDefinition[] = [
  ...accountRequests,
  ...companyRequests,
  ...employeeRequests,
  ...projectRequests,
  ...memberRequests,
  ...workRequests,
  ...kvzRequests,
  ...schachtRequests,
  ...muffeRequests,
  ...popRequests,
  ...cableRequests,
  ...bundleRequests,
  ...commentRequests,
  ...spliceRequests,
  ...planRequests,
  ...popAssignmentRequests,
  ...pairProposalRequests,
  ...planningRequests,
  ...allocationRequests,
  ...manualRequests,
  ...workspaceRequests,
  ...popPlacementRequests,
  ...editRequests,
  ...reportRequests,
  ...proposalRequests,
  ...technicalChangeRequests,
  ...historyRequests,
  ...searchRequests,
  ...mapRequests,
  ...traceRequests,
  ...materialRequests,
  ...documentRequests,
  ...regionRequests,
  ...referenceRequests,
  ...entryRequests,
  ...analysisRequests,
  ...applicationRequests,
  ...auditRequests,
  ...topologyRequests,
  ...importRequests,
  ...importReviewRequests,
  ...workbookRequests,
  ...conflictRequests,
  ...engineeringRequests,
  ...importApprovalRequests,
  ...sourceDocumentRequests,
  ...offlineRequests,
  ...photoRequests,
  ...photoStorageRequests,
  ...cloudRequests,
  ...periodReportRequests,
  ...trashRequests,
  ...appUpdateRequests,
];
