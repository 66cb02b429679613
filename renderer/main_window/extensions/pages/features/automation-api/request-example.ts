/** A script that asks the assistant for something, ready to run. */
export const requestExample = (endpoint: string, key: string): string =>
  `const answer = await fetch(${JSON.stringify(`${endpoint}/v1/chat/completions`)}, {
  method: "POST",
  headers: {
    Authorization: ${JSON.stringify(`Bearer ${key}`)},
    "Content-Type": "application/json",
  },
  body: JSON.stringify({
    model: "norvanta-agent",
    messages: [{
      role: "user",
      content: "Turn these notes into a checklist: charge headset, open calendar, join meeting.",
    }],
  }),
});
const { choices } = await answer.json();
console.log(choices[0].message.content);`
