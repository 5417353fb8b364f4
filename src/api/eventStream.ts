export interface ServerEvent {
  event: string;
  data: string;
}

/** Reads server-sent events from a response body, each as soon as its closing line has arrived. */
export async function* readEventStream(
  body: ReadableStream<Uint8Array>,
): AsyncGenerator<ServerEvent, void> {
  let event = 'message';
  let data: string[] = [];
  for await (const line of readLines(body)) {
    if (line === '') {
      if (data.length) yield { event, data: data.join('\n') };
      event = 'message';
      data = [];
      continue;
    }
    const colon = line.indexOf(':');
    if (colon === 0) continue;
    const field = colon < 0 ? line : line.slice(0, colon);
    const value = colon < 0 ? '' : line.slice(colon + 1).replace(/^ /, '');
    if (field === 'event') event = value;
    if (field === 'data') data.push(value);
  }
}

/** Splits the stream into lines; an incomplete last line is dropped. */
async function* readLines(body: ReadableStream<Uint8Array>): AsyncGenerator<string, void> {
  const reader = body.getReader();
  const decoder = new TextDecoder();
  let buffer = '';
  try {
    for (let ended = false; !ended; ) {
      const chunk = await reader.read();
      ended = chunk.done;
      buffer += chunk.done ? decoder.decode() : decoder.decode(chunk.value, { stream: true });
      // A carriage return at the very end may be half of a line end.
      const lineEnd = ended ? /\r\n|\r|\n/g : /\r\n|\r(?!$)|\n/g;
      let start = 0;
      for (const end of buffer.matchAll(lineEnd)) {
        yield buffer.slice(start, end.index);
        start = end.index + end[0].length;
      }
      buffer = buffer.slice(start);
    }
  } finally {
    await reader.cancel().catch(() => {});
    reader.releaseLock();
  }
}
