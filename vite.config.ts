import react from '@vitejs/plugin-react';
import { defineConfig } from 'vite';

// API_ORIGIN names the server when the client is served from elsewhere; empty means the page's own origin.
export default defineConfig({
  plugins: [react()],
  define: { __API_ORIGIN__: JSON.stringify((process.env.API_ORIGIN ?? '').replace(/\/+$/, '')) },
  build: { target: 'es2023', assetsInlineLimit: 0, chunkSizeWarningLimit: 1200 },
});
