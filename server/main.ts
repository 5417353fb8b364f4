import { mkdirSync } from 'node:fs';
import { join } from 'node:path';
import { startServer } from './serve.ts';

const {
  HOST: host = '127.0.0.1',
  PORT = '4600',
  OSTREL_DATA: folder = 'data',
  DEMO_PASSWORD: demoPassword = 'demo',
} = process.env;

mkdirSync(folder, { recursive: true });
const { port } = await startServer({
  file: join(folder, 'ostrel.db'),
  host,
  port: Number(PORT),
  demoPassword,
}).catch((error: NodeJS.ErrnoException) => {
  if (error.code !== 'EADDRINUSE') throw error;
  console.error(`Port ${PORT} is in use. Choose another one: PORT=4700 npm start`);
  process.exit(1);
});

console.log(`Ostrel runs at http://${host.includes(':') ? `[${host}]` : host}:${port}`);
console.log('Sign in as "demo" with the password "demo", unless DEMO_PASSWORD set another.');
