// `onDemand.ts` loads the list and the page of documents from here, so that both are in one download.
export { DocumentPage } from './pages/DocumentPage.tsx';
export { ProjectDocuments } from './pages/ProjectDocuments.tsx';
