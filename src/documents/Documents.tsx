export { EntryEditor } from './draft/EntryEditor.tsx';
export { DocumentPage } from './pages/DocumentPage.tsx';
export { ProjectDocuments } from './pages/ProjectDocuments.tsx';
export { UploadPdf } from './pages/UploadPdf.tsx';
