/**
 * Signs up a user without any records, has the sample user approve them, and returns their login.
 * @param {string} server
 */
export async function addNewcomer(server, demoPassword = 'demo') {
  /** @type {(method: string, path: string, body?: object, token?: string) => Promise<string>} */
  const ask = async (method, path, body, token) => {
    const answer = await fetch(`${server}/api/v1/iam${path}`, {
      method,
      headers: { 'Content-Type': 'application/json', Authorization: `Bearer ${token}` },
      body: JSON.stringify(body),
    });
    // A server that keeps its records already has this user from the last time.
    if (!answer.ok && answer.status !== 409) throw new Error(`${path} answered ${answer.status}`);
    return answer.text();
  };
  const [username, password] = ['newcomer', 'first-day-1'];
  await ask('POST', '/auth/password/sign-up', { username, password, email: 'new@example.com' });
  const admin = { login: 'demo', password: demoPassword };
  const token = JSON.parse(await ask('POST', '/auth/password/sign-in', admin)).data.access_token;
  /** @type {{ id: string, name: string }[]} */
  const users = JSON.parse(await ask('GET', '/user/?page_size=200', undefined, token)).data
    .page_items;
  const id = users.find(({ name }) => name === username)?.id;
  await ask('POST', `/user/${id}/approve`, undefined, token);
  return { login: username, password };
}
