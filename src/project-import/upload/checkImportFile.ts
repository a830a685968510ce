export type ImportFormat = 'excel' | 'pdf';
