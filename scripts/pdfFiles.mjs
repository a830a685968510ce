import { cpSync, createReadStream, existsSync } from 'node:fs';
import { join, normalize } from 'node:path';

const library = 'node_modules/pdfjs-dist';
const folders = ['cmaps', 'standard_fonts', 'wasm', 'iccs'];

/**
 * Provides character maps, fonts and decoders for PDF plans below "/pdf/". Their names are the same in each build,
 * so that pages of an older one still find them. They aren't cached for offline use.
 */
export function pdfFiles() {
  let outDir = 'dist';
  return {
    name: 'pdf-files',
    configResolved(config) {
      outDir = config.build.outDir;
    },
    configureServer(server) {
      server.middlewares.use('/pdf', (request, response, next) => {
        const path = normalize(decodeURIComponent(new URL(request.url, 'http://localhost').pathname));
        const file = join(library, path);
        if (!folders.some((folder) => path.startsWith(`/${folder}/`)) || !existsSync(file)) return next();
        if (path.endsWith('.js')) response.setHeader('Content-Type', 'text/javascript');
        if (path.endsWith('.wasm')) response.setHeader('Content-Type', 'application/wasm');
        createReadStream(file).pipe(response);
      });
    },
    writeBundle() {
      for (const folder of folders) {
        cpSync(join(library, folder), join(outDir, 'pdf', folder), { recursive: true });
      }
    },
  };
}
