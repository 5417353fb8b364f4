import { type KeyboardEvent, Suspense, useLayoutEffect, useRef } from 'react';
import { useLocation } from 'react-router';
import { LoadingLine } from '#/ui/kit/LoadingLine.tsx';
import { currentDeviceClass, hasTouchScreen } from '#/ui/kit/useDeviceClass.ts';
import { firstWords } from './firstWords.ts';
import { screen } from './lazyScreens.ts';

function keepWords(field: HTMLTextAreaElement) {
  const { pathname } = location;
  return () => {
    firstWords.typed = field.value;
    firstWords.chat = pathname.split('/')[2] || null;
    firstWords.wasLeft = location.pathname !== pathname;
  };
}

/** As in the message box, Enter ends a message. On a phone it starts a new line. */
function endMessage(event: KeyboardEvent<HTMLTextAreaElement>) {
  const { key, shiftKey, nativeEvent, currentTarget: field } = event;
  if (key !== 'Enter' || shiftKey || nativeEvent.isComposing || hasTouchScreen()) return;
  event.preventDefault();
  if (field.value.trim()) firstWords.sent.push(field.value);
  field.value = '';
}

const ChatPage = screen('ChatPage');

/** Takes the first keys, also after one more press on "New chat". */
function FirstBox() {
  const field = useRef<HTMLTextAreaElement>(null);
  const { key } = useLocation();
  // biome-ignore lint/correctness/useExhaustiveDependencies: each press takes the focus away.
  useLayoutEffect(() => {
    // A phone's keyboard would cover the page.
    if (currentDeviceClass() !== 'mobile') field.current?.focus();
  }, [key]);
  useLayoutEffect(() => (field.current ? keepWords(field.current) : undefined), []);
  return (
    <textarea
      ref={field}
      onKeyDown={endMessage}
      className="visuallyHidden"
      // The line around it appears a moment later, and could not have the focus before.
      style={{ visibility: 'visible' }}
      aria-label="Message Ostrel"
    />
  );
}

export const ChatRoute = () => (
  <Suspense
    fallback={
      <LoadingLine>
        <FirstBox />
      </LoadingLine>
    }
  >
    <ChatPage />
  </Suspense>
);
